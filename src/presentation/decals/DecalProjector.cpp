/*
 * Turns the surface inside a projector's box into a mesh of its own. A bake gathers the touching
 * triangles of all suitable targets into one patch in world space, lifts and clips it, removes
 * useless triangles, and then converts it to the projector's local space with texture coordinates.
 * Two matrices built from the position, rotation and `decalScale` link box and world throughout.
 * The result replaces the mesh of the renderer on the same object, which therefore has to exist.
 */
#include "presentation/decals/DecalProjector.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "presentation/decals/DecalMath.h"
#include "presentation/decals/DecalPatch.h"
#include "presentation/decals/DecalSimplifier.h"

namespace MeshDecals {
namespace {

/// Vertices that are closer than the root of this lie at one spot.
constexpr float sameSpot = 1e-4f;
// Corners at one spot whose normals differ by this much or more stay separate, which keeps a hard
// edge's shading.
constexpr float weldAngle = 20;
// A vertex may go if its triangles lean at most 2 degrees from their common normal and, on a
// border, if the border's angle there exceeds 175 degrees.
constexpr FlatnessLimits defaultLimits{.normalAngle = 2, .edgeAngle = 175};

/// The triangles of `target` that touch the box.
Patch GetTriangles(const MeshRenderer& target, const Matrix& worldToDecal) {
    // Every vertex is brought into the world first, so that the mesh's own indices fit the patch
    // while triangles are chosen. `ProjectsOnto` has to have approved the target, as its mesh and
    // normals are read unchecked.
    Patch patch;
    const Mesh& mesh = *target.mesh;
    for (std::size_t i = 0; i < mesh.positions.size(); ++i)
        patch.vertices.push_back(
            {target.transform->ToWorld(mesh.positions[i]), target.transform->DirectionToWorld((*mesh.normals)[i])});
    for (const std::vector<std::uint32_t>& indices : mesh.triangles)
        for (std::size_t first = 0; first + 2 < indices.size(); first += 3)
            if (const Patch::Triangle triangle{indices[first], indices[first + 1], indices[first + 2]};
                TriangleAABBIntersection(patch.Corners(triangle), worldToDecal))
                patch.triangles.push_back(triangle);
    patch.RemoveUnusedVertices();
    return patch;
}

} // namespace

void DecalAtlas::Describe(Description<DecalAtlas>& d) {
    d.Field("atlasTexture", &DecalAtlas::atlasTexture);
    d.Field("textureNames", &DecalAtlas::textureNames);
    d.Field("uvRects", &DecalAtlas::uvRects);
    d.Field("atlasMaterial", &DecalAtlas::atlasMaterial);
}

void DecalProjector::Describe(Description<DecalProjector>& d) {
    d.Field("objectsRoot", &DecalProjector::objectsRoot);
    d.Field("layers", &DecalProjector::layers);
    d.Field("decalScale", &DecalProjector::decalScale);
    d.Field("decalMaterialType", &DecalProjector::decalMaterialType);
    d.Field("decalAtlas", &DecalProjector::decalAtlas);
    d.Field("decalTexture", &DecalProjector::decalTexture);
    d.Field("decalMaterial", &DecalProjector::decalMaterial);
    d.Field("uvBottomLeft", &DecalProjector::uvBottomLeft);
    d.Field("uvTopRight", &DecalProjector::uvTopRight);
    d.Field("offset", &DecalProjector::offset);
    d.Field("offsetType", &DecalProjector::offsetType);
    d.Field("backfaceCulling", &DecalProjector::backfaceCulling);
    d.Field("cullThreshold", &DecalProjector::cullThreshold);
    d.Field("decalGenerationType", &DecalProjector::decalGenerationType);
    d.Field("optimizeMesh", &DecalProjector::optimizeMesh);
    d.Field("optimizationType", &DecalProjector::optimizationType);
    d.Field("minNormalAngle", &DecalProjector::minNormalAngle);
    d.Field("minEdgeAngle", &DecalProjector::minEdgeAngle);
}

void DecalProjector::BakeDecal() {
    std::vector targets = objectsRoot ? objectsRoot->AllInChildren<MeshRenderer>() : Scenes::FindAll<MeshRenderer>();
    std::erase_if(targets, [](const Ref<MeshRenderer>& target) { return !target->Enabled(); });
    BakeDecal(targets);
}

void DecalProjector::BakeDecal(std::span<const Ref<MeshRenderer>> targets) {
    // The size comes from `decalScale` and not from the transform. None of its parts may be zero,
    // or the matrix has no inverse.
    const Matrix decalToWorld = Matrix::From(transform->Position(), transform->Rotation(), decalScale);
    const Matrix worldToDecal = Inverse(decalToWorld);
    const Box decalWorldBounds = projectionBox.Transformed(decalToWorld);
    Patch patch;
    // Comparing bounds first spares distant meshes the test of each triangle.
    for (const Ref<MeshRenderer>& target : targets)
        if (ProjectsOnto(*target) && target->Bounds().Meets(decalWorldBounds))
            patch.Append(GetTriangles(*target, worldToDecal));
    // Must precede `CreateAndSetMesh`, which converts positions through this transform. The two
    // matrices don't depend on its scale.
    transform->SetLocalScale(Vec3::one);
    BakeDecalFromTriangles(patch, decalToWorld);
    CreateAndSetMesh(patch, worldToDecal);
}

void DecalProjector::Clear() {
    Get<MeshRenderer>()->mesh = {};
}

// Renderers that carry a projector are passed over, so decals don't land on other decals or on
// their own earlier mesh.
bool DecalProjector::ProjectsOnto(const MeshRenderer& target) const {
    return layers.Has(target.object->GetLayer()) && target.mesh && target.mesh->normals &&
           !target.Get<DecalProjector>();
}

void DecalProjector::BakeDecalFromTriangles(Patch& patch, const Matrix& decalToWorld) const {
    const bool welds = decalGenerationType == DecalGenerationType::QUALITY;
    if (welds)
        patch.MergeCloseVertices(sameSpot, weldAngle);
    // Lifting comes before clipping, so it is the lifted surface that ends at the box's faces.
    OffsetVertices(patch);
    patch.ClipTriangles(decalToWorld);
    // Clipping gives neighbouring triangles separate vertices on a shared cut. Welding joins them
    // again, and triangles that collapse in the process are removed below.
    if (welds)
        patch.MergeCloseVertices(sameSpot, weldAngle);

    std::erase_if(patch.triangles, [&](const Patch::Triangle& triangle) {
        const TriangleCorners corners = patch.Corners(triangle);
        // A visible triangle's normal points against the projector's forward direction. The
        // product grows with the area: one of area 0.5 that faces straight away gives 1. At a
        // threshold of 0 only the sign counts.
        const bool facesAway = Dot(AreaNormal(corners), transform->Forward()) > cullThreshold;
        return IsTriangleDegenerate(corners) || (backfaceCulling && facesAway);
    });
    if (optimizeMesh)
        OptimizeMesh(patch, optimizationType == OptimizationType::CUSTOM ? FlatnessLimits{minNormalAngle, minEdgeAngle}
                                                                         : defaultLimits);
    patch.RemoveUnusedVertices();
}

void DecalProjector::OffsetVertices(Patch& patch) const {
    // Neighbours are sought among the old positions, since vertices handled earlier in the loop
    // have already moved.
    const std::vector<Patch::Vertex> before = patch.vertices;
    for (Patch::Vertex& vertex : patch.vertices) {
        Vec3 away = vertex.normal;
        if (offsetType == OffsetType::PROJECTOR) {
            away = -transform->Forward();
        } else if (decalGenerationType == DecalGenerationType::QUALITY) {
            // The vertices on both sides of a hard edge move together, or it would open.
            away = {};
            // The sum includes the vertex's own normal and isn't normalised. At a right-angled
            // edge with normals up and right, an offset of 0.01 moves both vertices 0.01 up and
            // 0.01 right, which lifts each face by the full offset.
            for (const Patch::Vertex& other : before)
                if (SquaredDistance(other.position, vertex.position) < sameSpot)
                    away += other.normal;
        }
        vertex.position += away * offset;
    }
}

Rect DecalProjector::PictureArea() const {
    switch (decalMaterialType) {
    // An index outside the atlas, or no atlas, gives a default `Rect` instead of a read past the
    // end.
    case DecalMaterialType::TEXTURE_ATLAS:
        return decalAtlas && decalTexture >= 0 && decalTexture < std::ssize(decalAtlas->uvRects)
                   ? decalAtlas->uvRects[decalTexture]
                   : Rect{};
    case DecalMaterialType::MATERIAL_CUSTOM_UV:
        return Rect::Between(uvBottomLeft, uvTopRight);
    default:
        return Rect::Between(Vec2::zero, Vec2::one);
    }
}

void DecalProjector::CreateAndSetMesh(const Patch& patch, const Matrix& worldToDecal) const {
    const Ref<Mesh> mesh = MakeLinked<Mesh>();
    std::vector<Vec3>& normals = mesh->normals.emplace();
    std::vector<Vec2>& uvs = mesh->uvs[0].emplace();
    const Rect area = PictureArea();
    for (const auto& [position, normal] : patch.vertices) {
        mesh->positions.push_back(transform->ToLocal(position));
        normals.push_back(transform->DirectionToLocal(normal));
        // Maps -1 to 1 across the box onto the picture's area, ignoring depth. An x of -0.5
        // becomes 0.25, which in an area that starts at 0.5 and is 0.5 wide lies at 0.625.
        uvs.push_back(area.Min() + Scale((worldToDecal.Point(position).XY() + Vec2::one) / 2, area.Size()));
    }
    std::vector<std::uint32_t>& indices = mesh->triangles.emplace_back();
    for (const Patch::Triangle& triangle : patch.triangles)
        indices.insert(indices.end(), triangle.begin(), triangle.end());
    mesh->RecalculateBounds();

    MeshRenderer& renderer = *Get<MeshRenderer>();
    renderer.mesh = mesh;
    const bool usesAtlas = decalMaterialType == DecalMaterialType::TEXTURE_ATLAS;
    // Without a material the renderer keeps those it has.
    if (const Ref<Material> material = !usesAtlas ? decalMaterial : decalAtlas ? decalAtlas->atlasMaterial : nullptr)
        renderer.shared = {material};
}

} // namespace MeshDecals

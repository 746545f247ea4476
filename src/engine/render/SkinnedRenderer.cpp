/*
 * Works out where the bones carry a mesh, and either hands the matrices to a draw list or applies
 * them to a copy of the mesh. `Pose` makes one matrix for each bind pose, leading from the mesh to
 * a space that its caller chooses: the one around the camera's eye for drawing, the object's own
 * for `Bake`.
 */
#include "engine/render/SkinnedRenderer.h"

#include "engine/describe/Description.h"
#include "engine/render/BuiltIn.h"
#include "engine/scene/SceneObject.h"

namespace {

Matrix Blended(const BoneWeights& vertex, std::span<const Matrix> pose, int influences) {
    // The weights that count are scaled to a sum of 1. With 0.5, 0.3, 0.15 and 0.05 and two
    // influences, the total is 0.8 and the shares are 0.625 and 0.375.
    const int count = Clamp(influences, 1, 4);
    float total = 0;
    for (int i = 0; i < count; ++i)
        total += vertex.weights[i];

    Matrix sum{{{}, {}, {}, {}}};
    for (int i = 0; i < count; ++i)
        if (vertex.bones[i] < pose.size())
            for (int column = 0; column < 4; ++column)
                sum.columns[column] += pose[vertex.bones[i]].columns[column] * (vertex.weights[i] / total);
    return sum;
}

} // namespace

void SkinnedRenderer::Describe(Description<SkinnedRenderer>& d) {
    d.Base<Renderer>();
    d.Field("mesh", &SkinnedRenderer::mesh);
    d.Field("bones", &SkinnedRenderer::bones);
    d.Field("influences", &SkinnedRenderer::influences);
    d.Field("localBounds", &SkinnedRenderer::localBounds);
}

// The bones aren't consulted, so a pose that reaches beyond `localBounds` isn't covered.
Box SkinnedRenderer::Bounds() const {
    return localBounds.Transformed(transform->LocalToWorld());
}

Ref<Mesh> SkinnedRenderer::Bake() const {
    // A copy, because other renderers may share the mesh. Without weights it keeps its shape.
    Ref<Mesh> baked = Assets::Copy(mesh);
    std::vector<Matrix> pose;
    Pose(transform->WorldToLocal(), pose);
    const std::vector<BoneWeights> weights = baked->weights.value_or(std::vector<BoneWeights>{});
    for (std::size_t i = 0; i < std::min(weights.size(), baked->positions.size()); ++i) {
        const Matrix matrix = Blended(weights[i], pose, influences);
        baked->positions[i] = matrix.Point(baked->positions[i]);
        // A blend of matrices can change a normal's length.
        if (baked->normals)
            baked->normals->at(i) = Normalise(matrix.Direction(baked->normals->at(i)));
    }
    // The vertices are already posed; with weights left, the result could be posed a second time.
    // The bounds come last, from the new positions.
    baked->weights.reset();
    baked->bindPoses.clear();
    baked->RecalculateBounds();
    return baked;
}

const Ref<Material>& SkinnedRenderer::DefaultMaterial() const {
    return BuiltIn::Standard();
}

void SkinnedRenderer::Collect(DrawList& list) {
    // Shared by all skinned renderers to spare allocations, and overwritten by the next call.
    static std::vector<Matrix> pose;
    Pose(Matrix::From(-list.view.eye), pose);
    Add(list, pose, Bounds());
}

void SkinnedRenderer::CollectAt(DrawList& list, const Matrix& place) {
    // Each bone gets the same matrix, so the mesh keeps its unposed shape and goes to `place` as a
    // whole.
    if (mesh)
        Add(list, std::vector(mesh->bindPoses.size(), Matrix::From(-list.view.eye) * place), Box().Transformed(place));
}

void SkinnedRenderer::Add(DrawList& list, std::span<const Matrix> pose, Box bounds) const {
    list.Add(PlacedMesh{.mesh = *mesh,
                        .materials = shared,
                        .toWorld = transform->LocalToWorld(),
                        .sortingLayer = sortingLayer,
                        .order = order,
                        .sunShare = sunShare,
                        .density = density,
                        .bones = pose,
                        .influences = influences,
                        .posedBounds = bounds});
}

void SkinnedRenderer::Pose(const Matrix& fromWorld, std::vector<Matrix>& matrices) const {
    matrices.clear();
    if (!mesh->weights)
        return;
    for (std::size_t i = 0; i < mesh->bindPoses.size(); ++i) {
        // Read from the right: from the mesh into the bone's space, then to where the bone stands
        // now, then to the target. A missing bone is replaced by this object's own transform and
        // still takes its slot, so the vertices' bone numbers stay right.
        if (i < bones.size() && bones[i])
            matrices.push_back(fromWorld * bones[i]->transform->LocalToWorld() * mesh->bindPoses[i]);
        else
            matrices.push_back(fromWorld * transform->LocalToWorld());
    }
}

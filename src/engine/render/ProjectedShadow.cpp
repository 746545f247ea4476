#include "engine/render/ProjectedShadow.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshPieces.h"
#include "engine/scene/Scenes.h"

#include <algorithm>

namespace {

constexpr Box reach{{-1, -1, 0}, {1, 1, 1}};
/// Metres above the target, so that the shadow also covers what is painted on it.
constexpr float lift = 0.03f;

/// A triangle with up to six corners cut off.
struct Polygon {
    std::array<Vec3, 9> corners;
    std::size_t count = 0;

    /// Keeps the side of `limit` on which `side * (value - limit)` is not positive.
    Polygon Cut(int axis, float limit, float side) const {
        Polygon kept;
        const auto keep = [&](Vec3 corner) {
            if (kept.count < kept.corners.size())
                kept.corners[kept.count++] = corner;
        };
        for (std::size_t i = 0; i < count; ++i) {
            const Vec3 from = corners[i], to = corners[(i + 1) % count];
            const float fromBeyond = side * (from[axis] - limit), toBeyond = side * (to[axis] - limit);
            if (fromBeyond <= 0)
                keep(from);
            if ((fromBeyond <= 0) != (toBeyond <= 0))
                keep(Lerp(from, to, fromBeyond / (fromBeyond - toBeyond)));
        }
        return kept;
    }
};

} // namespace

void ProjectedShadow::Describe(Description<ProjectedShadow>& d) {
    d.Base<Renderer>();
    d.Field("sprite", &ProjectedShadow::sprite);
    d.Field("color", &ProjectedShadow::color);
    d.Field("size", &ProjectedShadow::size);
    d.Field("aspect", &ProjectedShadow::aspect);
    d.Field("depth", &ProjectedShadow::depth);
    d.Field("layers", &ProjectedShadow::layers);
}

void ProjectedShadow::AddTarget(const Ref<MeshRenderer>& target) {
    if (target && std::ranges::find(targets, target) == targets.end())
        targets.push_back(target);
}

void ProjectedShadow::RemoveTarget(const Ref<MeshRenderer>& target) {
    if (!targetsRead)
        ReadTargets();
    std::erase(targets, target);
}

void ProjectedShadow::ReadTargets() {
    targetsRead = true;
    std::erase(targets, Ref<MeshRenderer>());
    if (layers == LayerMask::none)
        return;
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>())
        if (layers.Has(renderer->object->GetLayer()))
            AddTarget(renderer);
}

Box ProjectedShadow::Bounds() const {
    return reach.Transformed(BoxToWorld());
}

void ProjectedShadow::Collect(DrawList& list) {
    if (!targetsRead)
        ReadTargets();
    vertices.clear();
    indices.clear();
    const Box bounds = Bounds();
    const Matrix worldToBox = Inverse(BoxToWorld());
    for (const Ref<MeshRenderer>& target : targets)
        if (target && target->mesh && target->object->ActiveInHierarchy() && target->Bounds().Meets(bounds))
            CoverTarget(*target, worldToBox);

    Triangles triangles = TrianglesOf(vertices, indices);
    triangles.toWorld = Matrix::From(transform->Forward() * -lift) * BoxToWorld();
    triangles.decal = true;
    triangles.order = order - 1; // Under the dust and sparks that have the same order.
    list.Add(triangles);
}

Matrix ProjectedShadow::BoxToWorld() const {
    return Matrix::From(transform->Position(), transform->Rotation(), {size * aspect, size, depth});
}

void ProjectedShadow::CoverTarget(const MeshRenderer& target, const Matrix& worldToBox) {
    const Mesh& mesh = *target.mesh;
    const Matrix toBox = worldToBox * target.transform->LocalToWorld();
    const Box wanted = reach.Transformed(Inverse(toBox));
    const bool mirrored = toBox.IsMirroring();
    mesh.Pieces().VisitNear(wanted, mesh.positions, [&](std::size_t, const MeshPieces::Corners& corners) {
        const auto inBox = [&](int corner) { return toBox.Point(mesh.positions[corners[corner]]); };
        CoverTriangle({inBox(0), inBox(mirrored ? 2 : 1), inBox(mirrored ? 1 : 2)});
    });
}

void ProjectedShadow::CoverTriangle(const std::array<Vec3, 3>& corners) {
    const bool facesProjector = Cross(corners[1] - corners[0], corners[2] - corners[0]).z < 0;
    if (!facesProjector)
        return;
    Polygon polygon{{corners[0], corners[1], corners[2]}, 3};
    for (int axis = 0; axis < 3; ++axis)
        polygon = polygon.Cut(axis, reach.min[axis], -1).Cut(axis, reach.max[axis], 1);

    const Rect uv = sprite->Uv();
    const auto first = static_cast<std::uint32_t>(vertices.size());
    for (std::uint32_t i = 0; i < polygon.count; ++i) {
        const Vec3 corner = polygon.corners[i];
        const Color faded = color.WithAlpha(color.a * InverseLerp(1, 0.5f, corner.z));
        vertices.push_back({corner, faded, uv.Min() + Scale((corner.XY() + Vec2::one) / 2, uv.Size())});
        if (i >= 2)
            indices.insert(indices.end(), {first, first + i - 1, first + i});
    }
}

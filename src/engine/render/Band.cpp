/*
 * Turns points into a strip of quads: each point gives a pair of vertices, joined to the pair
 * before unless it comes after a gap.
 */
#include "engine/render/Band.h"

Band& Band::Fresh() {
    static Band band;
    band.vertices.clear();
    band.indices.clear();
    return band;
}

Vec3 Band::FacingCamera(const View& view, Vec3 position) {
    return view.perspective ? view.eye - position : -view.forward;
}

void Band::Add(const Point& point, bool afterGap) {
    const auto here = static_cast<std::uint32_t>(vertices.size());
    // Names the two vertices that are pushed below. With `here` at 2 the triangles are 0, 1, 3 and
    // 0, 3, 2.
    if (here > 0 && !afterGap)
        indices.insert(indices.end(), {here - 2, here - 1, here + 1, here - 2, here + 1, here});
    const Vec3 side = Normalise(Cross(point.facing, point.along)) * (point.width / 2);
    vertices.push_back({point.position + side, point.color, {point.u, 0}});
    vertices.push_back({point.position - side, point.color, {point.u, 1}});
}

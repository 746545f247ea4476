/*
 * Turns a list of points into a band of triangles, built anew on each Collect because its facing
 * depends on the view. Bounds and Collect both send the points through InWorld, so localSpace
 * affects them alike.
 */
#include "engine/render/LineRenderer.h"

#include "engine/describe/Description.h"
#include "engine/render/Band.h"
#include "engine/scene/Transform.h"

void LineRenderer::Describe(Description<LineRenderer>& d) {
    d.Base<Renderer>();
    d.Field("points", &LineRenderer::points);
    d.Field("localSpace", &LineRenderer::localSpace);
    d.Field("startWidth", &LineRenderer::startWidth);
    d.Field("endWidth", &LineRenderer::endWidth);
    d.Field("startColor", &LineRenderer::startColor);
    d.Field("endColor", &LineRenderer::endColor);
}

Box LineRenderer::Bounds() const {
    // The wider end pads all three axes along the whole line, since the band turns with the
    // camera.
    const Vec3 thickness = Vec3::one * std::max(startWidth, endWidth);
    Box bounds = Box::Around(points.empty() ? transform->Position() : InWorld(points[0]), thickness);
    for (const Vec3 point : points)
        bounds.Include(Box::Around(InWorld(point), thickness));
    return bounds;
}

void LineRenderer::Collect(DrawList& list) {
    Band& band = Band::Fresh();
    const int last = static_cast<int>(points.size()) - 1;
    for (int i = 0; i <= last; ++i) {
        // Counts points, not distance: of 5 points the second gets 0.25. A single point would give
        // 0/0; IsEmpty sets the minimum at two.
        const float share = static_cast<float>(i) / last;
        const Vec3 position = InWorld(points[i]);
        // The direction runs from the previous point to the next. The clamps let each end make do
        // with its one neighbour.
        band.Add({.position = position,
                  .along = InWorld(points[std::min(i + 1, last)]) - InWorld(points[std::max(i - 1, 0)]),
                  .facing = Band::FacingCamera(list.view, position),
                  .width = Lerp(startWidth, endWidth, share),
                  .color = Lerp(startColor, endColor, share),
                  .u = share});
    }
    list.Add(TrianglesOf(band.vertices, band.indices));
}

Vec3 LineRenderer::InWorld(Vec3 point) const {
    return localSpace ? transform->ToWorld(point) : point;
}

/*
 * Builds the road as a closed band of triangles by sampling the spline at even steps, with a left
 * and a right vertex at each. Without a spline it adds no geometry.
 */
#include "race/ui/MinimapImage.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "kart/track/SplineSampler.h"

void MinimapImage::Describe(Description<MinimapImage>& d) {
    d.Base<SpriteGraphic>();
    d.Field("minimapColor", &MinimapImage::minimapColor);
    d.Field("minimapScale", &MinimapImage::minimapScale);
    d.Field("minimapWidth", &MinimapImage::minimapWidth);
    d.Field("segments", &MinimapImage::segments);
}

void MinimapImage::Build(MeshBuilder& mesh) {
    Log::Info("populate minimap mesh");
    if (!splineSampler)
        return;

    const Vec2 centre = PixelRect().Centre();
    for (int i = 0; i < segments; ++i) {
        // The share stops short of 1, as the last segment joins back to the first pair of
        // vertices.
        const MySplineResult road = splineSampler->Evaluate(static_cast<float>(i) / static_cast<float>(segments));
        const Vec2 middle = centre + Project(road.GetPosition());
        // Applied to both sides of the middle, so the band is twice this offset across.
        const Vec2 across = Cross(road.GetDirection(), Vec3::up).XZ() * minimapWidth;
        const float v = static_cast<float>(i % 2);
        mesh.AddVertex(middle - across, minimapColor, {0, v});
        mesh.AddVertex(middle + across, minimapColor, {1, v});
    }
    for (int i = 0; i < segments; ++i) {
        const int here = 2 * i;
        const int next = 2 * ((i + 1) % segments);
        mesh.AddTriangle(here, here + 1, next);
        mesh.AddTriangle(here + 1, next + 1, next);
    }
}

void MinimapImage::SetSpline(const Ref<SplineSampler>& sampler) {
    Log::Info("create minimap mesh");
    splineSampler = sampler;
    // Needed for the band to be built again from the new spline.
    MarkChanged();
}

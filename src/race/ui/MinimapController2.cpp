/*
 * Draws a disc as a mesh whose texture coordinates follow the camera, so the picture moves and
 * turns while the shape stays still. OnLateFrame stores the camera's place and yaw and marks the
 * graphic as changed; Build then uses them for two rings of vertices and a centre.
 */
#include "race/ui/MinimapController2.h"

#include "engine/describe/Description.h"

namespace {

Vec2 OnCircle(float radians) {
    return {std::cos(radians), std::sin(radians)};
}

} // namespace

void MinimapController2::Describe(Description<MinimapController2>& d) {
    d.Base<Graphic>();
    d.Field("segmentCount", &MinimapController2::segmentCount);
    d.Field("smoothRadius", &MinimapController2::smoothRadius);
    d.Field("minimapZoom", &MinimapController2::minimapZoom);
    d.Field("driveZone", &MinimapController2::driveZone);
    d.Field("camera", &MinimapController2::camera);
}

void MinimapController2::OnLateFrame() {
    if (!driveZone || !camera)
        return;
    cameraPlace = driveZone->ToLocal(camera->Position()).XZ();
    cameraYaw = camera->Euler().y * degreesToRadians;
    MarkChanged();
}

void MinimapController2::Build(MeshBuilder& mesh) {
    if (segmentCount < 2)
        return;
    const Rect area = PixelRect();
    const Vec2 outer = area.Size() / 2;
    const Vec2 inner = outer - Vec2::one * smoothRadius;
    // Keeps the picture undistorted across the rim: with an outer radius of 100 and a rim of 10,
    // the inner ring samples at 0.9 of the texture radius.
    const Vec2 innerShare{inner.x / outer.x, inner.y / outer.y};
    const Vec2 middleUv = (cameraPlace + Vec2::one) / 2;
    // A zoom of 0.5 gives a radius of 0.25, so the disc spans half the picture.
    const float uvRadius = (1 - minimapZoom) / 2;

    for (int i = 0; i < segmentCount; ++i) {
        const float angle = static_cast<float>(i) / static_cast<float>(segmentCount) * 2 * pi;
        const Vec2 outwards = OnCircle(angle);
        const Vec2 uvOutwards = OnCircle(angle - cameraYaw) * uvRadius;
        mesh.AddVertex(area.Centre() + Scale(outwards, inner), GetColor(), middleUv + Scale(uvOutwards, innerShare));
        // Same colour but transparent, which makes the rim fade out.
        mesh.AddVertex(area.Centre() + Scale(outwards, outer), GetColor().WithAlpha(0), middleUv + uvOutwards);
    }
    const int centre = mesh.AddVertex(area.Centre(), GetColor(), middleUv);
    for (int i = 0; i < segmentCount; ++i) {
        // Even indices are the inner ring, odd ones the outer; the modulo closes the circle.
        const int here = 2 * i;
        const int next = 2 * ((i + 1) % segmentCount);
        mesh.AddTriangle(here, here + 1, next + 1);
        mesh.AddTriangle(here, next + 1, next);
        mesh.AddTriangle(here, next, centre);
    }
}

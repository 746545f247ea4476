/*
 * Passes a line between two viewport points, with colours and a radius, to a shader's material.
 * The setters only store values, and nothing reaches the material until UpdateProperties, which
 * needs the one made in OnStart. VignetteObjectTracker does both in each frame in which its two
 * objects are set.
 */
#include "race/tutorials/LineVignette.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"

namespace {

Vec4 Padded(Vec2 point) {
    return {point.x, point.y, 0, 0};
}

} // namespace

void LineVignette::Describe(Description<LineVignette>& d) {
    d.Field("vignetteShader", &LineVignette::vignetteShader);
    d.Field("colorA", &LineVignette::colorA);
    d.Field("colorB", &LineVignette::colorB);
}

void LineVignette::OnStart() {
    vignetteMat = Material::Create(vignetteShader);
    Get<Image>()->SetMaterial(vignetteMat);
}

void LineVignette::SetColors(Color near, Color far) {
    colorA = near;
    colorB = far;
}

void LineVignette::SetScreenPoints(Vec2 a, Vec2 b) {
    pointA = a;
    pointB = b;
}

// If either point is behind the camera, both keep their last positions, so the line never mixes an
// old end with a new one.
void LineVignette::SetWorldPoints(Vec3 a, Vec3 b) {
    const Vec3 placeA = Camera::Main()->WorldToViewport(a);
    const Vec3 placeB = Camera::Main()->WorldToViewport(b);
    // What lies behind the camera would jump to the other side.
    if (placeA.z > 0 && placeB.z > 0)
        SetScreenPoints(placeA.XY(), placeB.XY());
}

void LineVignette::UpdateProperties() {
    Material& material = *vignetteMat;
    material.Set("_ColorA", colorA);
    material.Set("_ColorB", colorB);
    material.Set("_Radius", radius);
    material.Set("_PointA", Padded(pointA));
    material.Set("_PointB", Padded(pointB));
    material.Set("_AB", Padded(Normalise(pointB - pointA)));
    material.Set("_ABMag", Distance(pointA, pointB));
    // The box reaches one radius past the points: (0.2, 0.5) and (0.6, 0.3) with a radius of 0.1
    // give (0.1, 0.2) to (0.7, 0.6).
    material.Set("_BoundsMin", Padded(Min(pointA, pointB) - Vec2::one * radius));
    material.Set("_BoundsMax", Padded(Max(pointA, pointB) + Vec2::one * radius));
}

void VignetteObjectTracker::Describe(Description<VignetteObjectTracker>& d) {
    d.Field("ObjectA", &VignetteObjectTracker::ObjectA);
    d.Field("ObjectB", &VignetteObjectTracker::ObjectB);
}

void VignetteObjectTracker::OnFrame() {
    if (!ObjectA || !ObjectB)
        return;
    LineVignette& vignette = *Get<LineVignette>();
    vignette.SetWorldPoints(ObjectA->Position(), ObjectB->Position());
    vignette.UpdateProperties();
}

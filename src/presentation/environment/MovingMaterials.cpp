/*
 * Animates materials by changing their shader values or the offset of their main texture with the
 * time that has passed. The two water classes fetch their renderer's own material in `OnStart`, so
 * that has to run before the first frame. `FireController` and `MaterialOffsetScroll` work on the
 * material they are given, and their changes show wherever it is used.
 */
#include "presentation/environment/MovingMaterials.h"

#include "engine/describe/Description.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

#include <cmath>

namespace {

constexpr std::string_view mainTexture = "_MainTex";

// Adds to the offset that the material has now. Two components that scroll the same material
// therefore add up their speeds.
void Scroll(Material& material, Vec2 speed) {
    material.SetOffset(mainTexture, material.Offset(mainTexture) + speed * Time::Delta());
}

} // namespace

void WaterController::OnStart() {
    waterMaterial = Get<MeshRenderer>()->Own();
}

void WaterController::OnFrame() {
    // The timer runs at 0.15 of real time, which slows all the waves below. The intensity, at 15 *
    // t, swings between 0.2 and 0.6 about every 2.8 seconds, while the main offset takes some 14
    // seconds for a swing along x.
    offsetTimer += Time::Delta() * 0.15f;
    const float t = offsetTimer;
    waterMaterial->Set("_MainOffset", Vec4{std::sin(3 * t) * 0.4f, std::cos(2 * t) * 0.4f, 0, 0});
    waterMaterial->Set("_PatternOffset", Vec4{std::cos(0.45f * t) * 0.8f, std::sin(0.65f * t) * 0.8f, 0, 0});
    waterMaterial->Set("_PatternIntensity", std::sin(15 * t) * 0.2f + 0.4f);
}

void FlowingWaterController::Describe(Description<FlowingWaterController>& d) {
    d.Field("speed", &FlowingWaterController::speed);
}

void FlowingWaterController::OnStart() {
    waterMaterial = Get<MeshRenderer>()->Own();
}

void FlowingWaterController::OnFrame() {
    offset += Time::Delta() * speed;
    // Taking off a whole picture changes nothing to see in a texture that repeats, and keeps the
    // number small enough to stay precise.
    if (offset >= 1)
        offset -= 1;
    waterMaterial->SetOffset(mainTexture, {0, offset});
}

void FireController::Describe(Description<FireController>& d) {
    d.Field("controlMaterial", &FireController::controlMaterial);
    d.Field("fireMaterial", &FireController::fireMaterial, Mark::Required);
}

// The material may still hold the offset of an earlier run, so it starts again from zero, even for
// a fire that does not control it.
void FireController::OnStart() {
    fireMaterial->SetOffset(mainTexture, {});
}

void FireController::OnFrame() {
    if (controlMaterial)
        Scroll(*fireMaterial, {2, 0});
}

void MaterialOffsetScroll::Describe(Description<MaterialOffsetScroll>& d) {
    d.Field("material", &MaterialOffsetScroll::material);
    d.Field("scrollSpeed", &MaterialOffsetScroll::scrollSpeed);
    d.Method("SetScrollSpeed", &MaterialOffsetScroll::SetScrollSpeed);
}

void MaterialOffsetScroll::UpdateOffset() const {
    Scroll(*material, scrollSpeed);
}

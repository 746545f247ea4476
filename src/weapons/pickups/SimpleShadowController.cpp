#include "weapons/pickups/SimpleShadowController.h"

#include "engine/describe/Description.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float deepestShadow = 15;
/// Clear of the road's paint, and of where the drawn road bulges over the coarser one that is driven on.
constexpr float shadowLift = 0.06f;

} // namespace

void SimpleShadowController::Describe(Description<SimpleShadowController>& d) {
    d.Field("targetTransform", &SimpleShadowController::targetTransform, Mark::Required);
}

void SimpleShadowController::RaycastShadowPosition() {
    const Vec3 down = -targetTransform->Up();
    if (const auto hit = Physics::Ray(transform->Position(), down, deepestShadow, Layer::Named("ground")))
        InitShadow(hit->point, hit->normal);
}

void SimpleShadowController::InitShadow(Vec3 position, Vec3 normal) {
    object->SetParent(nullptr);
    const Quat lying = Quat::FromEuler(-90, 0, targetTransform->LocalEuler().y + 90);
    transform->SetPose(position + normal * shadowLift, FromTo(Vec3::up, normal) * lying);
}

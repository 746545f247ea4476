/*
 * Lays a dropped object on the ground in its first fixed step, aligned to the slope and attached
 * to a moving surface if there is one. Subclasses supply the turn through PickYaw, start the
 * wobble with PopIn and filter their triggers through DriverEntering.
 */
#include "weapons/objects/DropController.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "kart/physics/SurfaceData.h"
#include "weapons/core/DamageController.h"

namespace {

constexpr float longestDrop = 50;
/// A kart that has landed hard stands a little below the road.
constexpr float dropHeadroom = 0.5f;

} // namespace

void DropController::Describe(Description<DropController>& d) {
    d.Field("layerMask", &DropController::layerMask);
    d.Field("model", &DropController::model);
}

void DropController::UpdateFixedLogic() {
    // The flag is set whether or not ground is found, so an object over a void stays at its spawn
    // pose.
    if (!std::exchange(init, true))
        Settle();
}

void DropController::Settle() {
    const Vec3 up = transform->Up();
    // The ray starts 0.5 above the object, so it reaches 49.5 below it.
    const std::optional<Hit> ground =
        Physics::Ray(transform->Position() + up * dropHeadroom, -up, longestDrop, layerMask);
    if (!ground)
        return;
    // The cross product is perpendicular to the normal, so the object lies flat on a slope; the
    // yaw then turns it about that normal.
    const Quat flat = LookRotation(Cross(transform->Right(), ground->normal), ground->normal);
    transform->SetPose(ground->point, flat * AngleAxis(PickYaw(), Vec3::up));
    if (const Ref<SurfaceData> surface = ground->collider->Get<SurfaceData>(); surface && surface->dynamicRoot)
        object->SetParent(surface->dynamicRoot->object);
}

void DropController::PopIn() {
    using enum Tessaly::EasingType;
    // Read before the scaling starts, so that the last step, 0.35 seconds in, restores the model's
    // own size.
    const Vec3 size = model->transform->LocalScale();
    Get<Tessaly::ActionHandler>()
        ->ScaleTo(model, Vec3::one * 0.3f, Scale(size, {0.6f, 1.2f, 0.6f}), 0.15f, SINE_IN_OUT)
        ->ScaleTo(model, Scale(size, {1.2f, 0.6f, 1.2f}), 0.1f, SINE_IN_OUT)
        ->ScaleTo(model, size, 0.1f, SINE_IN_OUT);
}

std::shared_ptr<Player> DropController::DriverEntering(Phase phase, const Collider& other) {
    const Ref<DamageController> entered = phase == Phase::Enter ? other.Get<DamageController>() : nullptr;
    return entered ? entered->GetPlayer() : nullptr;
}

/*
 * Moves a thrown bomb on its owner's device and decides when it goes off. Each fixed step
 * accelerates it, tests the path for obstacles, then follows the ground or falls freely. Walls,
 * sharp bends in the ground, touch, a second press and the timer all lead to Explode, which clears
 * items, reports the karts in reach and has the weapon controller end the weapon.
 */
#include "weapons/objects/GrenadeController.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/PartHelper.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponController.h"

namespace {

constexpr float throwHeight = 0.5f;
constexpr float throwPush = 55;
/// Ground that turns by more than about 68 degrees within a step is an obstacle.
constexpr float leastGroundAgreement = 0.37f;
constexpr float groundGap = 0.1f;
constexpr Vec3 tumble = Vec3{120, 300, 400} * 1.3f;

} // namespace

void GrenadeController::Describe(Description<GrenadeController>& d) {
    d.Field("lifeTime", &GrenadeController::lifeTime);
    d.Field("speed", &GrenadeController::speed);
    d.Field("acceleration", &GrenadeController::acceleration);
    d.Field("gravity", &GrenadeController::gravity);
    d.Field("explosionRadius", &GrenadeController::explosionRadius);
    d.Field("radius", &GrenadeController::radius);
    d.Field("ignoreCollisionTime", &GrenadeController::ignoreCollisionTime);
    d.Field("hitMask", &GrenadeController::hitMask);
    d.Field("groundMask", &GrenadeController::groundMask);
    d.Field("model", &GrenadeController::model, Mark::Required);
}

Vec3 GrenadeController::ThrowDirection(const SceneObject& thrower) {
    // The push far outweighs slow drift: a standing kart throws straight ahead, and one sliding
    // sideways at 10 bends the throw by about 10 degrees.
    return Normalise(thrower.Get<KartPhysicsController>()->velocity + thrower.transform->Forward() * throwPush);
}

void GrenadeController::OnSpawn() {
    if (IsOwner()) {
        const Vec3 up = kart->transform->Up();
        transform->SetPose(kart->transform->Position() + up * throwHeight, LookRotation(ThrowDirection(*kart), up));
    }
    // Follows the pose, so it must come after the owner has set it. With the default speed it
    // leaves at 7.5.
    velocity = transform->Forward() * speed * 0.75f;
    PlayForOwner("ITEM_BOMB");
    BaseSpawnable::OnSpawn();
}

void GrenadeController::UpdateFixedLogic() {
    const float deltaTime = Time::FixedStep();
    Accelerate(deltaTime);
    const Vec3 next = transform->Position() + velocity * deltaTime;
    // Testing the whole stretch of the step keeps a fast bomb from skipping a thin wall.
    if (Physics::Segment(transform->Position(), next, hitMask))
        Explode();
    else
        MoveOverGround(next, deltaTime);
}

void GrenadeController::Accelerate(float deltaTime) {
    velocity += transform->Forward() * acceleration * deltaTime;
    // Only the level part is capped at speed; the fall is kept apart, so gravity can build up
    // beyond it.
    const Vec3 level = MoveTowards(Vec3::zero, velocity.WithY(0), speed);
    velocity = level.WithY(velocity.y + gravity * deltaTime);
}

void GrenadeController::MoveOverGround(Vec3 next, float deltaTime) {
    const float clearance = radius + groundGap;
    // Starts one clearance above the next position and ends one below. By default that is 0.82
    // each way, so ground the bomb has sunk into is still found.
    const std::optional<Hit> ground = Physics::Ray(next + Vec3::up * clearance, Vec3::down, 2 * clearance, groundMask);
    if (!ground) {
        // Forgotten in the air, so that a landing isn't compared with the ground before the jump
        // and taken for an obstacle.
        oldNormal.reset();
        const Quat level = LookRotation(transform->Forward().WithY(0));
        transform->SetPose(next, Slerp(transform->Rotation(), level, 0.8f * deltaTime));
        return;
    }
    const Vec3 normal = ground->normal;
    if (oldNormal && Dot(*oldNormal, normal) < leastGroundAgreement)
        return Explode();
    oldNormal = normal;
    // Too low, it loses the speed across the surface and is lifted along the normal: a height of
    // 0.5 against a clearance of 0.82 raises it by 0.32. Without the projection, gravity would
    // pile up while it slides.
    if (const float height = Dot(next - ground->point, normal); height < clearance) {
        velocity = ProjectOnPlane(velocity, normal);
        next += normal * (clearance - height);
    }
    const Quat aligned = LookRotation(Cross(transform->Right(), normal), normal);
    // A quarter of the way each step, which smooths the tilt over edges.
    transform->SetPose(next, Slerp(transform->Rotation(), aligned, 0.25f));
}

void GrenadeController::OnLateFrame() {
    BaseSpawnable::OnLateFrame();
    model->Turn(tumble * Time::Delta());
    if (!IsOwner())
        return;
    // Counts on the owner's device alone. On a copy it stays 0, so the grace time in OnTrigger
    // doesn't run out there.
    lifeTimer += Time::Delta();
    if (lifeTimer >= lifeTime)
        Explode();
}

// Only a person's bomb goes off by touch: a bot sets off its own when it judges the moment right.
void GrenadeController::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter)
        return;
    const bool isKart = other->object->GetLayer() == Layer::Named("player");
    if (isKart && other->object == kart && lifeTimer < ignoreCollisionTime)
        return;
    // On the thrower's device, touching anything but the spared kart sets it off. Other devices
    // merely hide their copy when a kart touches it and leave the blast to the owner.
    if (GetOwner().IsMe)
        Explode();
    else if (isKart && !IsOwner())
        SetVisible(false);
}

void GrenadeController::ActivatePhase2() {
    BaseSpawnable::ActivatePhase2();
    Explode();
}

void GrenadeController::Explode() {
    // Several causes can coincide; once it is destroyed, a further call must not send damage
    // again.
    if (IsDestroyed())
        return;
    // The part bonus applies to a person's bomb alone. A factor of 1.2 on the default 7 gives a
    // reach of 8.4 for karts and 12.6 for items.
    const float reach = explosionRadius * (GetOwner().IsMe ? PartHelper::Effects().BombRadius : 1);
    ClearItemsAround(1.5f * reach);
    // Up to and including the grace time the thrower is spared; after it, the own blast hits too.
    SendDamage(Racers::Within(transform->Position(), reach, lifeTimer > ignoreCollisionTime ? nullptr : &GetOwner()));
    if (kart)
        kart->Get<WeaponController>()->DestroyPhasedWeapon();
}

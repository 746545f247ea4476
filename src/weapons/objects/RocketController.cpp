/*
 * Steps a RocketFlight in one of two modes, chosen by whether targetPlayer is set. Without a
 * target it counts its lifetime and searches at intervals; a find is set here and sent out, and
 * other copies take it up in SetTargetRemote. From then on explodeTimer drives the approach, and
 * CheckHit ends it. Rockets locked on this device's own player share a counter, raised in
 * SetTarget and lowered in OnDestroy.
 */
#include "weapons/objects/RocketController.h"

#include "engine/describe/Description.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/GameHelper.h"
#include "presentation/sound/SoundManager.h"
#include "race/core/LapCheck.h"
#include "race/ui/UIController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/objects/TargetLockController.h"

namespace {

constexpr float launchHeight = 1.5f;
/// In the kart's space, on top of its velocity: up and to the right, where the driver sees it go.
constexpr Vec3 launchPush{8, 17, 55};
/// Karts further along the track than this are on another stretch of it, however near they are.
constexpr float lockStretch = 50;

// Homing and the hit test both use this raised point, so hitRadius is measured from exactly where
// the rocket steers.
Vec3 AimPointOf(const SceneObject& target) {
    return target.transform->Position() + Vec3::up * 0.75f;
}

void ShowLockWarning(bool show) {
    if (const Ref<UIController>& display = UIController::Instance())
        show ? display->targetLockController->ShowTargetLock() : display->targetLockController->HideTargetLock();
}

} // namespace

void RocketController::Describe(Description<RocketController>& d) {
    d.Field("flight", &RocketController::flight);
    d.Field("rotateSpeed", &RocketController::rotateSpeed);
    d.Field("model", &RocketController::model, Mark::Required);
    d.Field("lifeTime", &RocketController::lifeTime);
    d.Field("minLockOnTime", &RocketController::minLockOnTime);
    d.Field("searchTime", &RocketController::searchTime);
    d.Field("minTargetRadius", &RocketController::minTargetRadius);
    d.Field("maxTargetRadius", &RocketController::maxTargetRadius);
    d.Field("minExplodeTime", &RocketController::minExplodeTime);
    d.Field("hitRadius", &RocketController::hitRadius);
    d.Field("lockTime", &RocketController::lockTime);
}

// The static is one counter for all rockets that use this body; an override with a static of its
// own counts separately.
int& RocketController::MissilesOnPlayer() const {
    static int missilesOnPlayer = 0;
    return missilesOnPlayer;
}

void RocketController::OnSpawn() {
    if (IsOwner()) {
        const Transform& launcher = *kart->transform;
        // The kart's speed flattens the launch. At rest the heading is (8, 17, 55) in the kart's
        // space, about 17 degrees upwards; at 45 straight ahead it is (8, 17, 100), a little under
        // 10.
        const Vec3 heading = kart->Get<KartPhysicsController>()->velocity + launcher.DirectionToWorld(launchPush);
        transform->SetPose(launcher.Position() + launcher.Up() * launchHeight, LookRotation(heading, launcher.Up()));
    }
    PlayForOwner("ITEM_ROCKET");
    BaseSpawnable::OnSpawn();
    GameHelper::Instance()->rpcHelper.Hook(this, &RocketController::SetTargetRemote, WeaponCalls::setTarget);
}

void RocketController::OnDestroy() {
    // The decrement stands behind the IsMe test, so it undoes just what SetTarget added. With two
    // rockets on the player, the first to go brings the count to 1 and leaves the warning alone.
    if (targetPlayer && targetPlayer->IsMe && --MissilesOnPlayer() <= 0)
        ShowLockWarning(false);
    if (const Ref<GameHelper>& game = GameHelper::Instance())
        game->rpcHelper.UnHook(this, &RocketController::SetTargetRemote, WeaponCalls::setTarget);
    BaseSpawnable::OnDestroy();
}

void RocketController::UpdateFixedLogic() {
    const float deltaTime = Time::FixedStep();
    // Made here and not in OnSpawn, because RocketFlight takes its first velocity from the
    // transform's heading at that moment, so the pose has to be set before. A rocket without a
    // kart starts on the main track.
    if (!course)
        course.emplace(flight, transform, kart ? kart->Get<LapCheck>()->CurrentShortcut() : nullptr);
    model->Turn({0, 0, rotateSpeed * deltaTime});
    targetPlayer ? Hunt(deltaTime) : FollowTrack(deltaTime);
}

void RocketController::FollowTrack(float deltaTime) {
    lifeTimer += deltaTime;
    if (lifeTimer >= lifeTime)
        return Expire();
    // Both timers run from the first step, so the first search waits for the longer of the two:
    // about 0.5 seconds with the defaults. Later ones depend on searchTimer alone.
    if (lifeTimer >= minLockOnTime && searchTimer >= searchTime)
        SearchForTarget();
    searchTimer += deltaTime;
    course->FollowTrackSpline(deltaTime);
}

void RocketController::SearchForTarget() {
    // Reset even when nobody is found, so a failed search also waits the full interval.
    searchTimer = 0;
    std::shared_ptr<Player> nearest;
    // Starting at the maximum makes the range limit and the comparison for the nearest one test.
    float nearestDistance = maxTargetRadius;
    Racers::ForEach([&](const Player& member, const SceneObject& other) {
        const Vec3 offset = other.transform->Position() - transform->Position();
        const float distance = Length(offset);
        // Refuses the owner, karts behind the rocket, and distances outside the open range from 10
        // to 20. After a kart at 12 metres is accepted, one at 15 fails because the limit has
        // shrunk to 12.
        if (&member == &GetOwner() || Dot(offset, transform->Forward()) < 0 || distance <= minTargetRadius ||
            distance >= nearestDistance)
            return;
        const LapCheck& laps = *other.Get<LapCheck>();
        // The limit shrinks only after these checks, so a near kart on another stretch doesn't
        // hide a valid one further off. In a scene without a track the distance is infinite and
        // nothing is locked.
        if (IsWorthHunting(laps) && course->TrackDistanceTo(laps.GetSplineData().GetPercent()) <= lockStretch) {
            nearest = laps.GetPlayer();
            nearestDistance = distance;
        }
    });
    if (!nearest)
        return;
    SetTarget(nearest);
    const double hitTime = GameHelper::Instance()->ServerTimeTcp() + lockTime;
    // SetTargetRemote reads the values in this order and with these types, so the two must change
    // together.
    WeaponCalls::Send(WeaponCalls::setTarget, {ItemId(), nearest->ID, hitTime});
}

void RocketController::SetTarget(std::shared_ptr<Player> member) {
    Log::Info(fmt::format("Change rocket {} target to player {}", ItemId(), member->ID));
    // The argument is empty after the move, so it is logged before and read through targetPlayer
    // afterwards.
    targetPlayer = std::move(member);
    if (targetPlayer->IsMe) {
        ++MissilesOnPlayer();
        SoundManager::PlaySound2D("ROCKET_LOCK");
    }
    ShowLockWarning(targetPlayer->IsMe);
}

void RocketController::SetTargetRemote(const std::vector<PackedValue>& arguments) {
    std::int64_t id = 0;
    std::uint32_t memberID = 0;
    double hitTime = 0;
    // Each rocket hooks the same call and so has to sort out messages meant for another item. The
    // id means something only once Read has succeeded, hence the order of the two tests.
    if (!WeaponCalls::Read(WeaponCalls::setTarget, arguments, id, memberID, hitTime) || id != ItemId())
        return;
    // A rocket locks once, and one that is flown here takes no orders from elsewhere.
    if (targetPlayer || IsOwner())
        return;
    // If the player isn't in the room, the rocket stays without a target.
    if (std::shared_ptr<Player> member = GameHelper::Instance()->GetRoom()->GetPlayer(memberID, true))
        SetTarget(std::move(member));
    else
        Log::Error(fmt::format("Cannot change item {} to player {} because player not found!", id, memberID));
}

void RocketController::Hunt(float deltaTime) {
    const Ref<SceneObject> target = Racers::KartOf(*targetPlayer);
    // Every device sees the kart go, so none needs to be told.
    if (!target)
        return Shatter();
    explodeTimer += deltaTime;
    const float targetSpeed = Length(target->Get<KartPhysicsController>()->velocity);
    // The same timer gives the time since the lock and the time left: 0.4 seconds in, with a
    // minExplodeTime of 1, they are 0.4 and 0.6. The second turns negative once the rocket is
    // late.
    course->Home({AimPointOf(*target), targetSpeed, explodeTimer, minExplodeTime - explodeTimer}, deltaTime);
    CheckHit(*target);
}

bool RocketController::HasReached(const SceneObject& target) const {
    // Being close isn't enough: a rocket 1 metre away after 0.8 seconds doesn't hit until the full
    // second has passed.
    return explodeTimer >= minExplodeTime && Distance(transform->Position(), AimPointOf(target)) < hitRadius;
}

void RocketController::CheckHit(SceneObject& target) {
    if (!HasReached(target))
        return;
    ClearHere();
    target.Get<DamageController>()->ReceiveDamageThisClient(GetOwner().ID, std::string(WeaponIds::rocket));
}

void RocketController::ClearHere() {
    WeaponManager::Instance()->ClearItem(GetOwner().ID, ItemId(), object);
}

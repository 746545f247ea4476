/*
 * Brings three triggers together in Explode: the fuse that the owner counts, a driver's contact,
 * and ActivatePhase2. Explode does nothing once the object is destroyed, so a second trigger can't
 * cause a second blast. lifeTimer is both the fuse and the measure of how long the owner is
 * spared.
 */
#include "weapons/objects/TNTController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "race/ui/MinimapController.h"
#include "race/ui/UIController.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponController.h"

namespace {

constexpr float tntBlastRadius = 10;
constexpr float tntClearRadius = 15;

} // namespace

void TNTController::Describe(Description<TNTController>& d) {
    d.Base<DropController>();
    d.Field("lifeTime", &TNTController::lifeTime);
    d.Field("ignoreCollisionTime", &TNTController::ignoreCollisionTime);
}

void TNTController::OnSpawn() {
    // The map is where its owner sees the others come near it. It isn't found while the player has it switched off.
    if (GetOwner().IsMe && UIController::Instance())
        if (const Ref<MinimapController> map = UIController::Instance()->InChildren<MinimapController>())
            map->AddWeaponIcon(*object);
    PlayForOwner("ITEM_TNT");
    DropController::OnSpawn();
    PopIn();
}

void TNTController::UpdateFixedLogic() {
    DropController::UpdateFixedLogic();
    // The base step runs on each device that gets here, but the fuse burns on the owner's alone,
    // so a timeout sets off one blast.
    if (!IsOwner())
        return;
    lifeTimer += Time::FixedStep();
    if (lifeTimer >= lifeTime)
        Explode();
}

// It begins with its kart's heading, so its front faces those who follow.
float TNTController::PickYaw() const {
    // Half a turn, give or take 20 degrees, so that crates don't all stand alike.
    return static_cast<float>(Random::looks.Int(160, 200));
}

void TNTController::OnTrigger(Phase phase, Ref<Collider> other) {
    const std::shared_ptr<Player> driver = DriverEntering(phase, *other);
    // Each device answers for its own player only, so the same contact isn't reported by several.
    // The owner's kart passes through at 0.4 seconds and sets it off at 1.
    if (!driver || !driver->IsMe || (other->object == kart && lifeTimer < ignoreCollisionTime))
        return;
    IsCollidingWithKart = true;
    Log::Info("hit weapon");
    Explode();
}

void TNTController::ActivatePhase2() {
    DropController::ActivatePhase2();
    Explode();
    Log::Info("use TNT weapon, explode phase");
}

void TNTController::Explode() {
    if (IsDestroyed())
        return;
    // On the owner's device, a blast at 0.5 seconds leaves the owner out of the victims, and one
    // at 3 seconds includes them.
    const Player* spared = lifeTimer > ignoreCollisionTime ? nullptr : &GetOwner();
    SendDamage(Racers::Within(transform->Position(), tntBlastRadius, spared));
    if (kart)
        kart->Get<WeaponController>()->DestroyPhasedWeapon();
    ClearItemsAround(tntClearRadius);
}

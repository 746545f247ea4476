/*
 * Settles and wobbles like any drop, then waits for a kart to enter. The device driving that kart
 * reports the hit, so one contact isn't reported by several devices.
 */
#include "weapons/objects/MineController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "net/room/Player.h"

void MineController::Describe(Description<MineController>& d) {
    d.Base<DropController>();
    d.Field("ignoreCollisionTime", &MineController::ignoreCollisionTime);
}

void MineController::OnSpawn() {
    PlayForOwner("ITEM_SOAP");
    DropController::OnSpawn();
    PopIn();
}

void MineController::UpdateFixedLogic() {
    DropController::UpdateFixedLogic();
    // Runs on every device's copy, since whichever drives the kart needs the age for the grace
    // time.
    lifeTimer += Time::FixedStep();
}

float MineController::PickYaw() const {
    return static_cast<float>(Random::looks.Int(0, 180));
}

void MineController::OnTrigger(Phase phase, Ref<Collider> other) {
    const std::shared_ptr<Player> driver = DriverEntering(phase, *other);
    // The grace time covers the owner's kart alone; others slip at once.
    if (!driver || !driver->IsLocal() || IsDestroyed() || (other->object == kart && lifeTimer < ignoreCollisionTime))
        return;
    IsCollidingWithKart = true;
    Log::Info("hit weapon");
    SendDamage({driver->ID});
}

/*
 * Narrows the rocket's hunt to the racer in position 0 and lets the target's own device decide the
 * hit. There it explodes on reaching the target; elsewhere the copy is cleared once it is late,
 * without sending damage.
 */
#include "weapons/objects/BigRocketController.h"

#include "engine/base/Log.h"
#include "race/core/LapCheck.h"
#include "weapons/core/Racers.h"

namespace {

constexpr float bigBlastRadius = 20;
constexpr float bigClearRadius = 30;
/// Seconds after its time at which it counts as late.
constexpr float lateness = 0.2f;

} // namespace

// The static local gives all big rockets one counter, which callers change through the reference.
int& BigRocketController::MissilesOnPlayer() const {
    static int missilesOnPlayer = 0;
    return missilesOnPlayer;
}

void BigRocketController::OnSpawn() {
    if (IsOwner())
        Log::Info("use rocket weapon");
    RocketController::OnSpawn();
}

void BigRocketController::Expire() {
    RocketController::Expire();
    Log::Info("rocket hit no one");
}

void BigRocketController::OnDestroy() {
    RocketController::OnDestroy();
    Log::Info("rocket destroyed");
}

bool BigRocketController::IsWorthHunting(const LapCheck& other) const {
    return other.GetCurrentPosition() == 0;
}

void BigRocketController::CheckHit(SceneObject& target) {
    // With a minExplodeTime of 1, it is late once explodeTimer passes 1.2.
    const bool isLate = explodeTimer - lateness > minExplodeTime;
    if (GetTarget()->IsLocal()) {
        if (HasReached(target))
            Explode(target);
        if (isLate)
            Log::Info("big rocket overshot");
    } else if (isLate) {
        Log::Info("clear big rocket");
        ClearHere();
    }
}

// Both circles centre on the target, not on the rocket.
void BigRocketController::Explode(const SceneObject& target) {
    SendDamage(Racers::Within(target.transform->Position(), bigBlastRadius));
    ClearItemsAround(bigClearRadius);
}

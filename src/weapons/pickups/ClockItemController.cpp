/*
 * Adds the time as soon as the clock is touched and leaves the sound until it arrives.
 */
#include "weapons/pickups/ClockItemController.h"

#include "engine/describe/Description.h"
#include "presentation/sound/SoundManager.h"
#include "race/core/RaceController.h"

void ClockItemController::Describe(Description<ClockItemController>& d) {
    d.Base<FlyingCollectable>();
    d.Field("timeIncrease", &ClockItemController::timeIncrease);
}

void ClockItemController::Collect(const Ref<SceneObject>& collector) {
    // Without this, another contact with a clock already taken would add the time again.
    if (IsTaken())
        return;
    FlyingCollectable::Collect(collector);
    RaceController::Instance()->AddChallengeTime(timeIncrease, GameType::CHALLENGE);
}

void ClockItemController::OnArrived() {
    SoundManager::PlaySound2D("COIN_COLLECT");
    FlyingCollectable::OnArrived();
}

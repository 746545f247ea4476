#include "weapons/pickups/ClockItemController.h"

#include "engine/describe/Description.h"
#include "race/core/RaceController.h"

void ClockItemController::Describe(Description<ClockItemController>& d) {
    d.Base<BaseCollectable>();
    d.Field("timeIncrease", &ClockItemController::timeIncrease);
}

void ClockItemController::Collect(const Ref<SceneObject>&) {
    // Two of a kart's colliders may touch it in the same step.
    if (!object->ActiveSelf())
        return;
    object->SetActive(false);
    RaceController::Instance()->AddChallengeTime(timeIncrease, GameType::CHALLENGE);
}

#include "garage/drivers/TutorialCustomizationController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

void TutorialCustomizationController::Describe(Description<TutorialCustomizationController>& d) {
    d.Field("customizationUI", &TutorialCustomizationController::customizationUI, Mark::Required);
    d.Field("gameUI", &TutorialCustomizationController::gameUI, Mark::Required);
}

bool TutorialCustomizationController::TrySetCustomizationState() {
    if (User::Me()->SkillRating > 0)
        return false;
    gameUI->SetActive(false);
    customizationUI->SetActive(true);
    return true;
}

#include "race/core/RaceObjectActivator.h"

#include "engine/describe/Description.h"
#include "net/game/GameHelper.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/tutorials/TutorialTrigger.h"
#include "weapons/pickups/BaseCollectable.h"

void RaceObjectActivator::Describe(Description<RaceObjectActivator>& d) {
    d.Field("itemBoxRoot", &RaceObjectActivator::itemBoxRoot, Mark::Required);
    d.Field("targetT", &RaceObjectActivator::targetT);
    d.Field("targetState", &RaceObjectActivator::targetState);
    d.Field("otherObjects", &RaceObjectActivator::otherObjects);
}

void RaceObjectActivator::OnStart() {
    if (!IsCareerLevel(GameManager::gameType) || !FtueCupController::Instance()->IsFtueCupRace()) {
        SetEnabled(false);
        return;
    }
    targets = otherObjects;
    for (const Ref<BaseCollectable>& item : itemBoxRoot->AllInChildren<BaseCollectable>())
        targets.push_back(item->object);
    for (const Ref<TutorialTrigger>& trigger : itemBoxRoot->AllInChildren<TutorialTrigger>())
        targets.push_back(trigger->object);
    EnableItems(targetState == TargetState::DISABLE);
}

void RaceObjectActivator::OnFrame() {
    if (!playerLapCheck) {
        const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart();
        if (!kart)
            return;
        playerLapCheck = kart->Get<LapCheck>();
    }
    if (playerLapCheck->GetRaceProgress() >= targetT) {
        EnableItems(targetState == TargetState::ENABLE);
        SetEnabled(false);
    }
}

void RaceObjectActivator::EnableItems(bool enable) {
    for (const Ref<SceneObject>& target : targets)
        if (target)
            target->SetActive(enable);
}

#include "race/tutorials/LightningTutorial.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/KartBatteryController.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "progression/career/FtueCupController.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/UIController.h"

void LightningTutorial::Describe(Description<LightningTutorial>& d) {
    d.Field("raceVignette", &LightningTutorial::raceVignette, Mark::Required);
    d.Field("slowMotionScale", &LightningTutorial::slowMotionScale);
    d.Field("firstSlowmotionDuration", &LightningTutorial::firstSlowmotionDuration);
    d.Field("secondSlowmotionDuration", &LightningTutorial::secondSlowmotionDuration);
    d.Field("vignetteScreenpoint", &LightningTutorial::vignetteScreenpoint);
    d.Field("vignetteScale", &LightningTutorial::vignetteScale);
}

void LightningTutorial::OnCreate() {
    if (FtueCupController::Instance()->GetFtueCupRaceIndex() != LessonRace::lightning) {
        SetEnabled(false);
        return;
    }
    LightningTutorialTrigger::OnTutorialLightningStart.Add(this, &LightningTutorial::StartTutorial);
    KartBatteryController::OnCoinCollected.Add(this, &LightningTutorial::OnCoinCollected);
}

void LightningTutorial::StartTutorial() {
    Tell("TUTORIAL_LIGHTNING_DESC", firstSlowmotionDuration);
    OnLightningChargeTutorialOpened.RaiseOnce();
}

void LightningTutorial::OnCoinCollected(const Ref<MultiplayerCar>& kart) {
    if (!kart->GetPlayer()->IsMe || std::exchange(firstCoinCollected, true))
        return;
    Tell("TUTORIAL_LIGHTNING_DESC2", secondSlowmotionDuration);
    raceVignette->ShowAt(vignetteScreenpoint, vignetteScale);
    OnLightningChargeTutorialClosed.RaiseOnce();
}

void LightningTutorial::Tell(std::string_view key, float seconds) {
    UIController::Instance()->RaceTutorialText->ShowFeedback(Texts::Of(key), seconds);
    TimeScaleManager::Instance()->SetTargetScale(slowMotionScale);
    ending.Stop();
    ending = Start(EndAfter(seconds));
}

Routine LightningTutorial::EndAfter(float seconds) {
    co_await RealSeconds(seconds);
    TimeScaleManager::Instance()->ResetScale();
    raceVignette->FadeOut();
}

void LightningTutorialTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter || !object->ActiveSelf() || !IsOfOwnKart(*other))
        return;
    OnTutorialLightningStart.Raise();
    object->SetActive(false);
}

/*
 * Runs one lesson in two steps, each with a text, slow motion and a vignette. The zone's trigger
 * raises an event that starts the first step, and the player's first coin starts the second. Both
 * go through Tell, which keeps a single pending end in `ending`; EndAfter then restores the speed
 * and fades whatever is still shown.
 */
#include "race/tutorials/LightningTutorial.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/KartBatteryController.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "progression/career/FtueCupController.h"
#include "race/tutorials/LineVignette.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/UIController.h"

void LightningTutorial::Describe(Description<LightningTutorial>& d) {
    d.Field("raceVignette", &LightningTutorial::raceVignette, Mark::Required);
    d.Field("rowVignette", &LightningTutorial::rowVignette, Mark::Required);
    d.Field("slowMotionScale", &LightningTutorial::slowMotionScale);
    d.Field("firstSlowmotionDuration", &LightningTutorial::firstSlowmotionDuration);
    d.Field("secondSlowmotionDuration", &LightningTutorial::secondSlowmotionDuration);
    d.Field("vignetteScreenpoint", &LightningTutorial::vignetteScreenpoint);
    d.Field("vignetteScale", &LightningTutorial::vignetteScale);
}

void LightningTutorial::OnCreate() {
    // In other races nothing is subscribed, so neither event can reach the disabled component.
    if (FtueCupController::Instance()->GetFtueCupRaceIndex() != LessonRace::lightning) {
        SetEnabled(false);
        return;
    }
    LightningTutorialTrigger::OnTutorialLightningStart.Add(this, &LightningTutorial::StartTutorial);
    KartBatteryController::OnCoinCollected.Add(this, &LightningTutorial::OnCoinCollected);
}

void LightningTutorial::StartTutorial() {
    Tell("TUTORIAL_LIGHTNING_DESC", firstSlowmotionDuration);
    PointAtRow();
    OnLightningChargeTutorialOpened.RaiseOnce();
}

void LightningTutorial::OnCoinCollected(const Ref<MultiplayerCar>& kart) {
    // The order matters: another driver's coin ends the check before the flag is set, so it can't
    // use up the player's first.
    if (!kart->GetPlayer()->IsMe || std::exchange(firstCoinCollected, true))
        return;
    Tell("TUTORIAL_LIGHTNING_DESC2", secondSlowmotionDuration);
    rowVignette->FadeOut();
    raceVignette->ShowAt(vignetteScreenpoint, vignetteScale);
    OnLightningChargeTutorialClosed.RaiseOnce();
}

void LightningTutorial::Tell(std::string_view key, float seconds) {
    UIController::Instance()->RaceTutorialText->ShowFeedback(Texts::Of(key), seconds);
    TimeScaleManager::Instance()->SetTargetScale(slowMotionScale);
    // A coin taken 3 seconds into a first step of 6 would otherwise have its own 4 seconds cut to
    // 3 by the old end.
    ending.Stop();
    ending = Start(EndAfter(seconds));
}

void LightningTutorial::PointAtRow() {
    const Ref<LightningTutorialTrigger> zone = Scenes::FindFirst<LightningTutorialTrigger>();
    VignetteObjectTracker& tracker = *rowVignette->Get<VignetteObjectTracker>();
    // Both ends are set before the object is activated, as the tracker skips its frames without
    // them.
    tracker.ObjectA = zone->firstBolt;
    tracker.ObjectB = zone->lastBolt;
    rowVignette->object->SetActive(true);
    rowVignette->FadeIn();
}

Routine LightningTutorial::EndAfter(float seconds) {
    // Waiting in game time at a scale of 0.25 would stretch 6 seconds to 24.
    co_await RealSeconds(seconds);
    TimeScaleManager::Instance()->ResetScale();
    rowVignette->FadeOut();
    raceVignette->FadeOut();
}

void LightningTutorialTrigger::Describe(Description<LightningTutorialTrigger>& d) {
    d.Field("firstBolt", &LightningTutorialTrigger::firstBolt, Mark::Required);
    d.Field("lastBolt", &LightningTutorialTrigger::lastBolt, Mark::Required);
}

void LightningTutorialTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter || !object->ActiveSelf() || !IsOfOwnKart(*other))
        return;
    // Raised while the zone is still active, since the listener looks it up in the scene.
    // Switching it off afterwards keeps a second collider of the kart from raising it again.
    OnTutorialLightningStart.Raise();
    object->SetActive(false);
}

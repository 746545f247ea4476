#include "race/tutorials/StartBoostTutorial.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "progression/career/FtueCupController.h"
#include "race/core/RaceController.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/UIController.h"
#include "ui/keys/InputHint.h"

void StartBoostTutorial::Describe(Description<StartBoostTutorial>& d) {
    d.Field("startBoostFeedback", &StartBoostTutorial::startBoostFeedback, Mark::Required);
    d.Field("startBoostTutorialText", &StartBoostTutorial::startBoostTutorialText, Mark::Required);
    d.Field("raceVignette", &StartBoostTutorial::raceVignette, Mark::Required);
    d.Field("tutorialHand", &StartBoostTutorial::tutorialHand, Mark::Required);
    d.Field("vignetteScreenpoint", &StartBoostTutorial::vignetteScreenpoint);
    d.Field("vignetteScale", &StartBoostTutorial::vignetteScale);
    d.Field("slowMotionScale", &StartBoostTutorial::slowMotionScale);
    d.Field("delayTime", &StartBoostTutorial::delayTime);
}

void StartBoostTutorial::OnStart() {
    if (FtueCupController::Instance()->GetFtueCupRaceIndex() != LessonRace::startAndDrift)
        return;
    RaceController::OnCountdownStart.Add(this, &StartBoostTutorial::OnCountdownStart);
    RaceController::OnRaceStart.Add(this, &StartBoostTutorial::OnRaceStart);
    ShowOtherDisplays(false);
    tutorialHand->SetActive(true);
    OnStartBoostTutorialOpened.RaiseOnce();
}

void StartBoostTutorial::OnCountdownStart() {
    // At 0 the game could never speed up again.
    constexpr float almostStill = 0.01f;
    TimeScaleManager::Instance()->SetTargetScale(almostStill);
    throttleCountsFrom = Time::RealNow() + delayTime;
    StartBoostController::OnStartBoostUpdate.Add(this, &StartBoostTutorial::OnStartBoostUpdate);

    raceVignette->ShowAt(vignetteScreenpoint, vignetteScale);
    startBoostTutorialText->object->Parent()->SetActive(true);
    startBoostTutorialText->SetText(Texts::Of(InputHint::KeyFor("TUTORIAL_STARTBOOST_ACCELERATE_DESC")));
}

void StartBoostTutorial::OnStartBoostUpdate(float throttle, bool held) {
    UIController& display = *UIController::Instance();
    if (throttle != 0 && Time::RealNow() >= throttleCountsFrom) {
        TimeScaleManager::Instance()->SetTargetScale(slowMotionScale);
        display.countNumber->SetActive(true);
    }
    const bool isTooMuch = throttle >= display.GetStartBoostController()->dangerPoint;
    startBoostFeedback->TransformDangerText(isTooMuch);
    startBoostFeedback->ShowFeedback(isTooMuch ? Texts::Of("TUTORIAL_STARTBOOST_DANGER") : "", 0);
    tutorialHand->SetActive(!isTooMuch && !held);
}

void StartBoostTutorial::OnRaceStart() {
    StartBoostController::OnStartBoostUpdate.Remove(this, &StartBoostTutorial::OnStartBoostUpdate);
    TimeScaleManager::Instance()->ResetScale();
    raceVignette->FadeOut();
    tutorialHand->SetActive(false);
    startBoostTutorialText->object->Parent()->SetActive(false);
    ShowOtherDisplays(true);
    OnStartBoostTutorialClosed.RaiseOnce();
}

void StartBoostTutorial::ShowOtherDisplays(bool shown) {
    UIController& display = *UIController::Instance();
    display.weaponButton->SetActive(shown);
    display.countNumber->SetActive(shown);
    UIController::SetShown(*display.topRight->Get<CanvasGroup>(), shown);
}

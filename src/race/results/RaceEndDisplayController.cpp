#include "race/results/RaceEndDisplayController.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "net/room/RoomKeys.h"
#include "net/transport/NetUtils.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/ghosts/GhostRecorder.h"
#include "race/goals/RaceGoalManager.h"
#include "race/ui/PositionUIController.h"
#include "race/ui/Stripes.h"
#include "race/ui/UIController.h"

using enum Tessaly::EasingType;

bool RaceEndDisplayController::MayRestart() {
    if (GameManager::IsOnline())
        return false;
    // A new player who has won all there is to win here is sent on.
    const Ref<RaceGoalManager>& goals = RaceGoalManager::Instance();
    return !(FtueCupController::Instance()->IsFtueCupRace() && goals->IsRaceGoalMet() && goals->IsRaceExtraGoal1Met());
}

void RaceEndDisplayController::Describe(Description<RaceEndDisplayController>& d) {
    d.Field("hudRoot", &RaceEndDisplayController::hudRoot);
    d.Field("chargeEffectHUD", &RaceEndDisplayController::chargeEffectHUD, Mark::Required);
    d.Field("raceFinishedStripe", &RaceEndDisplayController::raceFinishedStripe);
    d.Field("waitingForResults", &RaceEndDisplayController::waitingForResults);
    d.Field("placementRoot", &RaceEndDisplayController::placementRoot);
    d.Field("timeTrialRoot", &RaceEndDisplayController::timeTrialRoot);
    d.Field("timeTrialSaving", &RaceEndDisplayController::timeTrialSaving, Mark::Required);
    d.Field("timeTrialTime", &RaceEndDisplayController::timeTrialTime, Mark::Required);
    d.Field("challengeFailedRoot", &RaceEndDisplayController::challengeFailedRoot);
    d.Field("challengeCompletedRoot", &RaceEndDisplayController::challengeCompletedRoot);
    d.Field("raceFinishedButtons", &RaceEndDisplayController::raceFinishedButtons);
    d.Field("exitButton", &RaceEndDisplayController::exitButton, Mark::Required);
    d.Field("continueButton", &RaceEndDisplayController::continueButton, Mark::Required);
    d.Field("restartButton", &RaceEndDisplayController::restartButton, Mark::Required);
}

void RaceEndDisplayController::OnStart() {
    GameHelper::OnGameFinished.Add(this, &RaceEndDisplayController::OnGameFinished);
    LapCheck::OnPlayerFinished.Add(this, &RaceEndDisplayController::OnPlayerFinished);
    RaceController::OnRaceFailed.Add(this, &RaceEndDisplayController::OnRaceFailed);
    UIController::OnRaceFinishedButton.Add(this, &RaceEndDisplayController::OnRaceEnded);
    UIController::OnRestartButton.Add(this, &RaceEndDisplayController::OnRaceEnded);
    GhostRecorder::OnFinishRecording.Add(this, &RaceEndDisplayController::OnFinishedRecording);
    GhostRecorder::OnSaveRecording.Add(this, &RaceEndDisplayController::OnSaveRecording);
}

void RaceEndDisplayController::ShowFinishStripe() {
    UIController::SetShown(*hudRoot, false);
    chargeEffectHUD->SetActive(false);
    if (!raceFinishedStripe->ActiveSelf())
        Stripes::SlideIn(raceFinishedStripe);
}

void RaceEndDisplayController::ShowRaceContent() {
    finishReady = true;
    raceFinishedStripe->SetActive(false);
    DisableContents();
    placementRoot->SetActive(true);

    GameHelper& game = *GameHelper::Instance();
    placementRoot->InChildren<PositionUIController>()->SetPosition(game.GetRoom()->GetPlacement(*game.GetPlayer()) + 1);
    Get<Tessaly::ActionHandler>()->MoveTo(placementRoot, {700, 0, 0}, {175, 0, 0}, 0.5f, SINE_OUT);
    ShowButtons(false);
}

void RaceEndDisplayController::ShowTimeTrial() {
    DisableContents();
    timeTrialRoot->SetActive(true);
    const double time = GameHelper::Instance()->GetPlayer()->DataNumber(RoomKeys::totalTime, 0);
    timeTrialTime->SetText(Texts::Format(Texts::Of("UI_YOUR_TIME"), NetUtils::HumanTime(static_cast<float>(time))));
    ShowButtons(false);
}

void RaceEndDisplayController::ShowChallengeCompleted() {
    DisableContents();
    challengeCompletedRoot->SetActive(true);
    ShowButtons(false);
}

void RaceEndDisplayController::ShowChallengeFailed() {
    ShowFinishStripe();
    DisableContents();
    challengeFailedRoot->SetActive(true);
    ShowButtons(true);
}

void RaceEndDisplayController::DisableContents() {
    for (const Ref<SceneObject>& content :
         {placementRoot, timeTrialRoot, challengeFailedRoot, challengeCompletedRoot, waitingForResults})
        content->SetActive(false);
}

void RaceEndDisplayController::ShowButtons(bool showExit) {
    exitButton->SetActive(showExit);
    continueButton->SetActive(!showExit);
    restartButton->SetActive(MayRestart());
    // They wait, so that neither a finger that is still steering nor a key presses one.
    Get<Tessaly::ActionHandler>()
        ->Delay(1.2f)
        ->Enable(raceFinishedButtons)
        ->MoveTo(raceFinishedButtons, {0, -200, 0}, Vec3::zero, 0.5f, SINE_IN_OUT);
}

void RaceEndDisplayController::OnPlayerFinished(const Ref<LapCheck>& lapCheck) {
    Log::Info("OnPlayerFinished: Race End");
    if (!lapCheck->IsMe() || finishReady)
        return;
    ShowFinishStripe();
    waitingForResults->SetActive(true);
}

void RaceEndDisplayController::OnGameFinished() {
    if (GameManager::gameType == GameType::TIME_TRIAL) {
        ShowTimeTrial();
    } else if (IsChallenge(GameManager::gameType)) {
        ShowChallengeCompleted();
    } else {
        ShowFinishStripe();
        ShowRaceContent();
    }
}

void RaceEndDisplayController::OnRaceFailed() {
    if (IsChallenge(GameManager::gameType))
        ShowChallengeFailed();
}

void RaceEndDisplayController::OnRaceEnded() {
    for (const Ref<SceneObject>& shown : {raceFinishedButtons, raceFinishedStripe, placementRoot})
        shown->SetActive(false);
}

void RaceEndDisplayController::OnFinishedRecording() {
    timeTrialSaving->SetActive(true);
}

void RaceEndDisplayController::OnSaveRecording() {
    timeTrialSaving->SetActive(false);
}

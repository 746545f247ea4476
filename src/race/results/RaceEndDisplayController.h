#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;
class LapCheck;
class Text;

/// What takes the place of the race display at the finish: the stripe while results are awaited, then the place, the
/// time or how a challenge went, and the buttons that lead on.
class RaceEndDisplayController : public Component {
public:
    static void Describe(Description<RaceEndDisplayController>& d);
    /// Whether the race that has just ended is offered once more, here and on the podium.
    static bool MayRestart();

    void OnStart() override;

    void ShowFinishStripe();
    void ShowRaceContent();
    void ShowTimeTrial();
    void ShowChallengeCompleted();
    void ShowChallengeFailed();
    void DisableContents();
    /// The exit button takes the place of the one that continues.
    void ShowButtons(bool showExit);

    Ref<CanvasGroup> hudRoot;
    /// Particles don't fade with the group.
    Ref<SceneObject> chargeEffectHUD;
    Ref<SceneObject> raceFinishedStripe, waitingForResults;
    Ref<SceneObject> placementRoot, timeTrialRoot, timeTrialSaving, challengeFailedRoot, challengeCompletedRoot;
    Ref<Text> timeTrialTime;
    Ref<SceneObject> raceFinishedButtons, exitButton, continueButton, restartButton;

private:
    void OnPlayerFinished(const Ref<LapCheck>& lapCheck);
    void OnGameFinished();
    void OnRaceFailed();
    void OnRaceEnded();
    void OnFinishedRecording();
    void OnSaveRecording();

    /// The place is shown, and the waiting must not come back over it.
    bool finishReady = false;
};

/*
 * Runs the intro as a small state machine: StartRaceIntro begins the first flight, and OnFrame
 * moves on to the second flight and the orbit as each phase's time runs out. After that the player
 * waits for the others or, if the first customization is still open, is sent there. SkipIntro and
 * ForceGo can lead to the countdown from any phase. Every way out passes through EndFlights, which
 * sets the phase to None and so stops OnFrame from moving on.
 */
#include "race/ui/RaceIntroController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "progression/career/FtueCupController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/core/TrackMirroringController.h"
#include "race/ui/StartAnimationController.h"
#include "race/ui/Stripes.h"
#include "race/ui/UIController.h"
#include "ui/keys/InputHint.h"

#include <algorithm>

namespace {

// Used both for the phase and for the camera's path, so that the two last equally long.
constexpr float runTime = 2.5f;
constexpr float orbitTime = 2;
constexpr float tutorialLead = 0.05f;

bool IsCustomizationDone() {
    return FtueCupController::Instance()->IsFtueCustomizationDone();
}

} // namespace

void RaceIntroTutorial::Describe(Description<RaceIntroTutorial>& d) {
    d.Field("CareerLevelID", &RaceIntroTutorial::CareerLevelID);
    d.Field("TutorialID", &RaceIntroTutorial::TutorialID);
}

void RaceIntroController::Describe(Description<RaceIntroController>& d) {
    d.Field("startAnimation", &RaceIntroController::startAnimation, Mark::Required);
    d.Field("stripe", &RaceIntroController::stripe);
    d.Field("lessons", &RaceIntroController::lessons);
    d.Field("skipHint", &RaceIntroController::skipHint, Mark::Required);
    d.Field("waitingForPlayers", &RaceIntroController::waitingForPlayers, Mark::Required);
    d.Field("trackName", &RaceIntroController::trackName, Mark::Required);
    d.Field("flippedText", &RaceIntroController::flippedText, Mark::Required);
    d.Field("flippedImage", &RaceIntroController::flippedImage, Mark::Required);
    d.Field("tutorials", &RaceIntroController::tutorials);
}

void RaceIntroController::OnStart() {
    if (const Ref<TrackDef> track = LevelManager::Instance()->GetCurrentLevel())
        trackName->SetText(Texts::Of(track->friendlyName));
}

void RaceIntroController::OnFrame() {
    // None holds before the intro as well as after it.
    if (currentPhase == IntroPhase::None)
        return;
    phaseTimer += Time::Delta();
    if (phaseTimer < currentPhaseTime)
        return;

    // Uncut, the phases take 2.5 + 2.5 + 2 = 7 seconds.
    if (currentPhase == IntroPhase::FirstRun) {
        BeginPhase(IntroPhase::SecondRun, runTime);
        FlyRun(1);
    } else if (currentPhase == IntroPhase::SecondRun) {
        BeginPhase(IntroPhase::Orbit, orbitTime);
        Stripes::SlideOut(stripe);
        CameraFollow->SetOrbit();
    } else if (IsCustomizationDone()) {
        // The orbit is over. WaitingForPlayers sets the phase to None, so this is reached once and
        // not in every later frame.
        WaitingForPlayers();
    } else {
        ShowCustomization();
    }
}

void RaceIntroController::StartRaceIntro() {
    const bool mirrored = TrackMirroringController::Instance()->mirrored;
    flippedText->SetActive(mirrored);
    flippedImage->SetActive(mirrored);
    // The lessons are left out of ghost races.
    for (const Ref<SceneObject>& lesson : lessons)
        lesson->SetActive(GameManager::gameType != GameType::GHOST);

    skipHint->SetKey(InputHint::KeyFor("UI_SKIP_INTRO"));
    BeginPhase(IntroPhase::FirstRun, runTime);
    UIController::Instance()->HideUI();
    FlyRun(0);
    Stripes::SlideIn(stripe);
}

void RaceIntroController::WaitingForPlayers() {
    EndFlights();
    CameraFollow->SetStarting(true);
    waitingForPlayers->SetActive(true);
}

void RaceIntroController::SkipIntro(float timeleft, bool force) {
    // With force the countdown begins even if the customization isn't done; without it the player
    // is sent there and timeleft is dropped.
    if (!force && !IsCustomizationDone()) {
        ShowCustomization();
        return;
    }
    CameraFollow->SetStarting(true);
    StartCountDown(timeleft);
}

// Does nothing while the customization is open. Otherwise it starts a countdown of 0, which shows
// "go" only if no countdown has played before.
void RaceIntroController::ForceGo() {
    if (IsCustomizationDone())
        StartCountDown(0);
}

void RaceIntroController::BeginPhase(IntroPhase phase, float seconds) {
    currentPhase = phase;
    currentPhaseTime = seconds;
    // Each phase counts from zero; what the last one ran over isn't carried along.
    phaseTimer = 0;
}

void RaceIntroController::FlyRun(std::size_t index) {
    const std::vector<Ref<CameraPathHelper>>& runs = SceneReferences::Instance()->cameraRuns;
    // A track may have fewer than two runs, or an empty entry. The camera then goes to its
    // starting view, while the phase still lasts its full time.
    if (index < runs.size() && runs[index])
        CameraFollow->SetPath(runs[index], runTime, true);
    else
        CameraFollow->SetStarting(true);
}

void RaceIntroController::EndFlights() {
    // Without this, OnFrame would go on to the next phase and take the camera away from whatever
    // follows.
    currentPhase = IntroPhase::None;
    // The banner may still be showing when a flight is cut short; after a full intro it has
    // already been sent out at the orbit.
    Stripes::SlideOut(stripe);
}

void RaceIntroController::ShowCustomization() {
    EndFlights();
    // The customization can also be reached from the grid by SkipIntro, when the waiting sign is
    // already up.
    waitingForPlayers->SetActive(false);
    CameraFollow->SetCustomization();
    UIController::Instance()->SetCustomizationMenuActive(true);
    UIController::Instance()->SetGameUiActive(false);
}

void RaceIntroController::StartCountDown(float timeleft) {
    EndFlights();
    const RaceIntroTutorial* tutorial = FindTutorial();
    // The pointer is null when the level has no tutorial. It points into the list tutorials, so it
    // holds only as long as that isn't changed.
    UIController::Instance()->ShowUI(tutorial);
    if (!tutorial) {
        PlayCountDown(timeleft);
        return;
    }
    // The tutorial stops the game first, so that the countdown doesn't run away under it.
    Start([this, timeleft]() -> Routine {
        co_await Seconds(tutorialLead);
        PlayCountDown(timeleft);
    });
}

void RaceIntroController::PlayCountDown(float timeleft) {
    waitingForPlayers->SetActive(false);
    // Raised whatever the animation does: with 0 after an earlier countdown PlayAnimation returns
    // at once, but listeners still hear of the start.
    OnCountDownStarted.Raise(timeleft);
    startAnimation->PlayAnimation(timeleft);
}

const RaceIntroTutorial* RaceIntroController::FindTutorial() const {
    // Outside the career levels no tutorial opens, whatever level ID is current.
    if (!IsCareerLevel(GameManager::gameType))
        return nullptr;
    const auto found = std::ranges::find(tutorials, LevelManager::Instance()->GetCurrentCareerLevelID(),
                                         &RaceIntroTutorial::CareerLevelID);
    return found == tutorials.end() ? nullptr : &*found;
}

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class CameraFollowController;
class LocalizedText;
class StartAnimationController;
class Text;

/// The tutorial that opens before the countdown of one career level.
struct RaceIntroTutorial {
    static void Describe(Description<RaceIntroTutorial>& d);

    /// Counted through all cups.
    int CareerLevelID = 0;
    std::string TutorialID;
};

/// Stages the seconds before the start: two flights over the track under its name, a turn round the player's kart, and
/// the countdown. RaceController says when the countdown and the race begin.
class RaceIntroController : public Component {
public:
    static void Describe(Description<RaceIntroController>& d);

    void OnStart() override;
    void OnFrame() override;

    void StartRaceIntro();
    /// Cuts the flights short and waits on the grid.
    void WaitingForPlayers();
    /// Begins the countdown, unless the kart is still to be dressed for the very first race and it isn't forced.
    void SkipIntro(float timeleft, bool force);
    void ForceGo();

    /// With the seconds left. It comes once more, with 0, at the start.
    static inline Event<float> OnCountDownStarted;

    Ref<CameraFollowController> CameraFollow;
    Ref<StartAnimationController> startAnimation;
    /// The banner with the track's name.
    Ref<SceneObject> stripe;
    /// How to drive, told beside the banner.
    std::vector<Ref<SceneObject>> lessons;
    /// How to cut the flights short.
    Ref<LocalizedText> skipHint;
    Ref<SceneObject> waitingForPlayers;
    Ref<Text> trackName;
    Ref<SceneObject> flippedText, flippedImage;
    std::vector<RaceIntroTutorial> tutorials;

private:
    enum class IntroPhase { None, FirstRun, SecondRun, Orbit };

    void BeginPhase(IntroPhase phase, float seconds);
    void FlyRun(std::size_t index);
    void EndFlights();
    void ShowCustomization();
    void StartCountDown(float timeleft);
    void PlayCountDown(float timeleft);
    const RaceIntroTutorial* FindTutorial() const;

    IntroPhase currentPhase = IntroPhase::None;
    float phaseTimer = 0;
    float currentPhaseTime = 0;
};

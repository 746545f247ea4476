#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Event.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <string>

class Animator;
class Graphic;
class Text;
class Texture;
class Video;
class VideoPlayer;

enum class RaceTutorialType { IMAGE, VIDEO };

/// What one panel of the first races shows, as content/Tutorials/ID.json has it. Times are real seconds.
class RaceTutorialConfig : public Asset {
public:
    static void Describe(Description<RaceTutorialConfig>& d);

    std::string tutorialID;
    RaceTutorialType tutorialType = RaceTutorialType::IMAGE;
    std::string headerLocalizationTag;
    /// See `InputHint::KeyFor`. {0} and {1} are the letters that steer.
    std::string descriptionLocalizationTag;
    /// In which the game comes to a standstill, and gets going again.
    float timeScaleFadeTime = 0.3f;
    float timeScaleFadeOutTime = 0.5f;
    /// With a film the button comes when that has played once.
    float buttonAppearTime = 4;
    Vec2 handOffset;
    Ref<Texture> image;
    Ref<Video> video;
    /// The state of the hand's Animator that runs in step with the film; empty for no hand.
    std::string handAnimation;
};

/// The panel that stops the race to explain something, until the player presses its button. Its object is active while
/// it shows, and has an ActionHandler that counts real time.
class TutorialHelper : public Component {
public:
    /// Both with the tutorial's id.
    static inline Event<std::string> OnGameTutorialOpened;
    static inline Event<std::string> OnGameTutorialClosed;

    static void Describe(Description<TutorialHelper>& d);

    void OnCreate() override;
    void OnFrame() override;

    /// For an id without a file the panel goes away again, and the race goes on.
    void ShowTutorial(const std::string& tutorialID);
    void OnOkButton();

    Ref<SceneObject> buttonRoot, scaleRoot, contentRoot, bgFade;
    Ref<Text> headerField, descriptionField;
    /// It lies beside the graphic that shows its film.
    Ref<VideoPlayer> videoPlayer;
    Ref<Animator> handAnimation;
    Ref<Graphic> image;

private:
    void FillContent();
    void Appear();
    void FadeTimeScale(float from, float to, float seconds);
    bool HasFilm() const { return config->tutorialType == RaceTutorialType::VIDEO; }

    Ref<RaceTutorialConfig> config;
    Vec2 defaultHandPos;
    bool animateHand = false;
    bool isOpen = false;
};

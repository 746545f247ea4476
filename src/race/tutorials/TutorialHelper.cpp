#include "race/tutorials/TutorialHelper.h"

#include "core/actions/ActionHandler.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "engine/video/Video.h"
#include "engine/video/VideoPlayer.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/UIController.h"
#include "ui/keys/InputHint.h"

void RaceTutorialConfig::Describe(Description<RaceTutorialConfig>& d) {
    d.Field("tutorialType", &RaceTutorialConfig::tutorialType);
    d.Field("headerLocalizationTag", &RaceTutorialConfig::headerLocalizationTag);
    d.Field("descriptionLocalizationTag", &RaceTutorialConfig::descriptionLocalizationTag);
    d.Field("timeScaleFadeTime", &RaceTutorialConfig::timeScaleFadeTime);
    d.Field("timeScaleFadeOutTime", &RaceTutorialConfig::timeScaleFadeOutTime);
    d.Field("buttonAppearTime", &RaceTutorialConfig::buttonAppearTime);
    d.Field("handOffset", &RaceTutorialConfig::handOffset);
    d.Field("image", &RaceTutorialConfig::image);
    d.Field("video", &RaceTutorialConfig::video);
    d.Field("handAnimation", &RaceTutorialConfig::handAnimation);
}

void TutorialHelper::Describe(Description<TutorialHelper>& d) {
    d.Field("buttonRoot", &TutorialHelper::buttonRoot, Mark::Required);
    d.Field("scaleRoot", &TutorialHelper::scaleRoot, Mark::Required);
    d.Field("contentRoot", &TutorialHelper::contentRoot, Mark::Required);
    d.Field("bgFade", &TutorialHelper::bgFade, Mark::Required);
    d.Field("headerField", &TutorialHelper::headerField, Mark::Required);
    d.Field("descriptionField", &TutorialHelper::descriptionField, Mark::Required);
    d.Field("videoPlayer", &TutorialHelper::videoPlayer, Mark::Required);
    d.Field("handAnimation", &TutorialHelper::handAnimation, Mark::Required);
    d.Field("image", &TutorialHelper::image, Mark::Required);
    d.Method("OnOkButton", &TutorialHelper::OnOkButton);
}

void TutorialHelper::OnCreate() {
    defaultHandPos = handAnimation->Get<RectTransform>()->AnchoredPosition();
}

void TutorialHelper::OnFrame() {
    if (!isOpen || !HasFilm() || !contentRoot->ActiveSelf())
        return;
    if (!videoPlayer->IsPlaying()) {
        videoPlayer->Play();
        videoPlayer->Get<Graphic>()->SetTexture(videoPlayer->Picture());
    }
    if (animateHand)
        handAnimation->Play(config->handAnimation, 0, InverseLerp(0, videoPlayer->Length(), videoPlayer->Time()));
}

void TutorialHelper::ShowTutorial(const std::string& tutorialID) {
    const Ref<RaceTutorialConfig> loaded = Assets::Load<RaceTutorialConfig>("Tutorials/" + tutorialID);
    if (!loaded) {
        object->SetActive(isOpen);
        return;
    }
    config = loaded;
    config->tutorialID = tutorialID;
    isOpen = true;
    // A key that the panel's button and the race share is for the panel.
    UIController::Instance()->displayGroup->SetInteractable(false);
    FillContent();
    Appear();
    OnGameTutorialOpened.Raise(tutorialID);
}

void TutorialHelper::OnOkButton() {
    constexpr float secondsToSettle = 0.1f;
    if (!std::exchange(isOpen, false))
        return;
    UIController::Instance()->displayGroup->SetInteractable(true);
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(bgFade, 1, 0, 0.05f)->Disable(bgFade);
    actions.ScaleTo(scaleRoot, Vec3::one, Vec3::zero, 0.075f)->Disable(scaleRoot);
    actions.Delay(config->timeScaleFadeOutTime + secondsToSettle)->Disable(object);
    FadeTimeScale(0, 1, config->timeScaleFadeOutTime);
    OnGameTutorialClosed.Raise(config->tutorialID);
}

void TutorialHelper::FillContent() {
    headerField->SetText(Texts::Of(config->headerLocalizationTag));
    descriptionField->SetText(Texts::Format(Texts::Of(InputHint::KeyFor(config->descriptionLocalizationTag)),
                                            Input::LetterAt('A'), Input::LetterAt('D')));

    videoPlayer->clip = config->video;
    videoPlayer->object->SetActive(HasFilm());
    image->SetTexture(config->image);
    image->object->SetActive(!HasFilm());

    animateHand = HasFilm() && !config->handAnimation.empty();
    handAnimation->object->SetActive(animateHand);
    handAnimation->Get<RectTransform>()->SetAnchoredPosition(defaultHandPos + config->handOffset);
}

void TutorialHelper::Appear() {
    constexpr float growingTime = 0.3f;
    bgFade->SetActive(true);
    scaleRoot->SetActive(true);
    contentRoot->SetActive(false);
    buttonRoot->SetActive(false);

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(bgFade, 0, 1, 0.2f);
    actions.ScaleTo(scaleRoot, Vec3::zero, Vec3::one, growingTime);
    actions.Delay(growingTime)->Enable(contentRoot);
    actions.Delay(HasFilm() && config->video ? config->video->Length() : config->buttonAppearTime)->Enable(buttonRoot);
    FadeTimeScale(Time::scale, 0, config->timeScaleFadeTime);
}

void TutorialHelper::FadeTimeScale(float from, float to, float seconds) {
    TimeScaleManager::Instance()->HoldScale(from);
    const auto step = [from, to](const Ref<SceneObject>&, float share) {
        TimeScaleManager::Instance()->HoldScale(Lerp(from, to, share));
    };
    const Tessaly::ActionLink fade = Get<Tessaly::ActionHandler>()->Func(object, {}, step, seconds);
    if (to > 0)
        fade->Func([] { TimeScaleManager::Instance()->Release(); });
}

#pragma once

#include "engine/math/Shapes.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

class Button;
class CanvasGroup;
class Image;
class LocalizedText;
class RectTransform;
class Sprite;
struct TutorialStep;

/// What a tutorial's step looks like, between the menu and its popups: a light on the target, a hand, and the guide
/// with its words. Four blockers take all touches but those on the target.
class MenuTutorialLayer : public Component {
public:
    static void Describe(Description<MenuTutorialLayer>& d);

    /// Blocks the whole screen, unseen.
    void SetImmediateRayCastBlock();
    void EnableBlocks(bool enable);
    bool IsBlocking() const;
    /// `hole` may be empty. Light, hand and blockers follow it for as long as the step shows.
    void Show(const TutorialStep& step, const Ref<RectTransform>& hole, bool isForced);
    /// The hand fades as the garage's list carries its target upwards.
    void LockIndicator(bool lockIndicator);
    /// It answers only after a while, so that no stray tap skips the words.
    void ToggleCloseButton(bool enabled);
    void ShowViewLocked();
    void DisableTutorial();

    void OnLateFrame() override;

    Ref<Button> closeButton;

private:
    /// A rectangle of another overlay, in the layer's units from the screen's lower left.
    Rect AreaOf(const RectTransform& rect) const;
    Vec2 ScreenSize() const;
    void FollowTarget();
    void SetBlockPositions(const Rect& hole);
    void PlaceVignette(const Rect& hole);
    void PlaceFinger(const Rect& hole);
    void SetGuidePosition(int guideSide);
    void SetGuideSide(int side);
    void AnimateGuideIn();
    void SetGuideStyle(int style, const Ref<Sprite>& special);
    void HideElements();
    void FadeTo(float alpha);

    /// All that is seen. The blockers are outside it, and work while it is faded out.
    Ref<CanvasGroup> visuals;
    Ref<SceneObject> shade;
    Ref<RectTransform> vignetteElement;
    Ref<RectTransform> tutorialIndicator;
    Ref<RectTransform> blockLeft, blockRight, blockTop, blockBottom;
    /// How far the blockers reach into the target.
    float blockerExtension = 16;
    /// Mirrored as a whole for the right edge.
    Ref<RectTransform> guideCorner;
    Ref<SceneObject> guide, textBox;
    Ref<Image> guideHead;
    Ref<LocalizedText> guideText;
    std::vector<Ref<Sprite>> guideSprites;
    /// What is mirrored back, so that it can be read.
    std::vector<Ref<Transform>> unmirrored;
    Ref<SceneObject> viewLockedObject;

    Ref<RectTransform> rectTarget;
    Vec2 vignettePosition;
    Vec2 vignetteScale = Vec2::one;
    bool enableLock = false;
    /// How high the hand was when the lock began.
    std::optional<float> rectOriginalPosition;
    RoutineHandle closeButtonDelay;
};

#include "ui/tutorial/MenuTutorialLayer.h"

#include "core/Menus.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorial.h"

using enum Tessaly::EasingType;

namespace {

constexpr float layerFadeTime = 0.2f;
/// A step names the guide's side by the half of the screen that its target is in.
constexpr int targetOnLeft = -1, targetOnRight = 1;

void Stretch(RectTransform& rect, Vec2 anchorMin, Vec2 anchorMax) {
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetOffsets(Vec2::zero, Vec2::zero);
}

} // namespace

void MenuTutorialLayer::Describe(Description<MenuTutorialLayer>& d) {
    d.Field("visuals", &MenuTutorialLayer::visuals, Mark::Required);
    d.Field("shade", &MenuTutorialLayer::shade, Mark::Required);
    d.Field("vignetteElement", &MenuTutorialLayer::vignetteElement, Mark::Required);
    d.Field("tutorialIndicator", &MenuTutorialLayer::tutorialIndicator, Mark::Required);
    d.Field("blockLeft", &MenuTutorialLayer::blockLeft, Mark::Required);
    d.Field("blockRight", &MenuTutorialLayer::blockRight, Mark::Required);
    d.Field("blockTop", &MenuTutorialLayer::blockTop, Mark::Required);
    d.Field("blockBottom", &MenuTutorialLayer::blockBottom, Mark::Required);
    d.Field("blockerExtension", &MenuTutorialLayer::blockerExtension);
    d.Field("guideCorner", &MenuTutorialLayer::guideCorner, Mark::Required);
    d.Field("guide", &MenuTutorialLayer::guide, Mark::Required);
    d.Field("textBox", &MenuTutorialLayer::textBox, Mark::Required);
    d.Field("guideHead", &MenuTutorialLayer::guideHead, Mark::Required);
    d.Field("guideText", &MenuTutorialLayer::guideText, Mark::Required);
    d.Field("guideSprites", &MenuTutorialLayer::guideSprites);
    d.Field("unmirrored", &MenuTutorialLayer::unmirrored);
    d.Field("viewLockedObject", &MenuTutorialLayer::viewLockedObject, Mark::Required);
    d.Field("closeButton", &MenuTutorialLayer::closeButton, Mark::Required);
}

void MenuTutorialLayer::SetImmediateRayCastBlock() {
    rectTarget = nullptr;
    Stretch(*blockLeft, Vec2::zero, Vec2::one);
    blockLeft->object->SetActive(true);
}

void MenuTutorialLayer::EnableBlocks(bool enable) {
    for (const Ref<RectTransform>& blocker : {blockLeft, blockRight, blockTop, blockBottom})
        blocker->object->SetActive(enable);
}

bool MenuTutorialLayer::IsBlocking() const {
    return blockLeft->object->ActiveSelf();
}

void MenuTutorialLayer::Show(const TutorialStep& step, const Ref<RectTransform>& hole, bool isForced) {
    Get<Tessaly::ActionHandler>()->ClearActions();
    HideElements();
    EnableBlocks(false);
    if (hole)
        EnableBlocks(isForced);
    else
        SetImmediateRayCastBlock();

    rectTarget = hole;
    vignettePosition = step.OverrideVignettePosition;
    vignetteScale = step.OverrideVignetteScale;
    if (!step.LocalizationTag.empty())
        guideText->SetKey(step.LocalizationTag);
    SetGuideStyle(step.GuideType, step.SpecialGuide);
    SetGuidePosition(step.DisableOverlay && step.GuideSide == 0 ? targetOnRight : step.GuideSide);
    // A hand alone is a suggestion, and leaves the screen as bright as it is.
    shade->SetActive(IsBlocking() || guide->ActiveSelf());
    vignetteElement->object->SetActive(shade->ActiveSelf() && (hole || vignettePosition != Vec2::zero));
    tutorialIndicator->object->SetActive(hole && !step.DisableFinger);
    if (hole)
        FollowTarget();
    else
        PlaceVignette({});
    FadeTo(1);
}

void MenuTutorialLayer::LockIndicator(bool lockIndicator) {
    enableLock = lockIndicator && MenuStateController::Instance()->CurrentMenuState().ends_with(Menus::garage);
    rectOriginalPosition.reset();
}

void MenuTutorialLayer::ToggleCloseButton(bool enabled) {
    constexpr float readingTime = 2;
    closeButtonDelay.Stop();
    closeButton->SetInteractable(false);
    closeButton->object->SetActive(enabled);
    if (!enabled)
        return;
    closeButtonDelay = Start([this]() -> Routine {
        co_await RealSeconds(readingTime);
        closeButton->SetInteractable(true);
    });
}

void MenuTutorialLayer::ShowViewLocked() {
    viewLockedObject->SetActive(true);
}

void MenuTutorialLayer::DisableTutorial() {
    rectTarget = nullptr;
    EnableBlocks(false);
    ToggleCloseButton(false);
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    FadeTo(0);
    actions.Delay(layerFadeTime)->Func([this] { HideElements(); });
}

// Late, when screens and lists have moved.
void MenuTutorialLayer::OnLateFrame() {
    if (rectTarget)
        FollowTarget();
}

Rect MenuTutorialLayer::AreaOf(const RectTransform& rect) const {
    const auto place = [&](Vec3 corner) { return transform->ToLocal(corner).XY() + ScreenSize() / 2; };
    const std::array<Vec3, 4> corners = rect.WorldCorners();
    return Rect::Between(place(corners[0]), place(corners[2]));
}

Vec2 MenuTutorialLayer::ScreenSize() const {
    return Get<RectTransform>()->Size();
}

void MenuTutorialLayer::FollowTarget() {
    const Rect hole = AreaOf(*rectTarget);
    SetBlockPositions(hole);
    PlaceVignette(hole);
    PlaceFinger(hole);
}

void MenuTutorialLayer::SetBlockPositions(const Rect& hole) {
    // A small target must stay open where the hand points.
    const Vec2 reach = Min(Vec2{blockerExtension, blockerExtension}, hole.Size() / 8);
    const auto share = [screen = ScreenSize()](Vec2 place) { return Vec2{place.x / screen.x, place.y / screen.y}; };
    const Vec2 low = share(hole.Min() + reach);
    const Vec2 high = share(hole.Max() - reach);
    Stretch(*blockLeft, Vec2::zero, {low.x, 1});
    Stretch(*blockRight, {high.x, 0}, Vec2::one);
    Stretch(*blockTop, {0, high.y}, Vec2::one);
    Stretch(*blockBottom, Vec2::zero, {1, low.y});
}

void MenuTutorialLayer::PlaceVignette(const Rect& hole) {
    constexpr Vec2 margins{64, 64};
    const bool isPlaced = vignettePosition != Vec2::zero;
    vignetteElement->SetAnchoredPosition(isPlaced ? Scale(vignettePosition, ScreenSize()) : hole.Centre());
    vignetteElement->SetSizeDelta(rectTarget || isPlaced ? Scale(hole.Size() + margins, vignetteScale) : Vec2::zero);
}

void MenuTutorialLayer::PlaceFinger(const Rect& hole) {
    constexpr float fadingDistance = 72;
    constexpr float handLength = 120;
    // The hand reaches in from below and from the right, unless it would be off the screen there. It stops short of
    // the middle, where a button has its words.
    const Vec2 side{hole.Centre().x > ScreenSize().x - handLength ? -1.f : 1.f,
                    hole.Centre().y < handLength ? -1.f : 1.f};
    const Vec2 tip = hole.Centre() + Scale(hole.Size(), Vec2{0.3f * side.x, -0.2f * side.y});
    tutorialIndicator->SetAnchoredPosition(tip);
    tutorialIndicator->SetLocalScale({side.x, side.y, 1});
    if (enableLock && !rectOriginalPosition)
        rectOriginalPosition = tip.y;
    const float risen = enableLock ? tip.y - *rectOriginalPosition : 0;
    tutorialIndicator->Get<CanvasGroup>()->alpha = 1 - Clamp01(risen / fadingDistance);
}

void MenuTutorialLayer::SetGuidePosition(int guideSide) {
    if (guideSide != 0)
        SetGuideSide(guideSide);
    else
        SetGuideSide(rectTarget && AreaOf(*rectTarget).Centre().x >= ScreenSize().x / 2 ? targetOnRight : targetOnLeft);
}

void MenuTutorialLayer::SetGuideSide(int side) {
    const bool isAtRight = side == targetOnLeft;
    const Vec3 scale{isAtRight ? -1.f : 1.f, 1, 1};
    const Vec2 corner{isAtRight ? 1.f : 0.f, 0};
    guideCorner->SetAnchors(corner, corner);
    guideCorner->SetLocalScale(scale);
    for (const Ref<Transform>& each : unmirrored)
        each->SetLocalScale(scale);
    AnimateGuideIn();
}

void MenuTutorialLayer::AnimateGuideIn() {
    constexpr float duration = 0.35f;
    constexpr Vec3 beyondEdge{-200, 0, 0};
    Get<Tessaly::ActionHandler>()
        ->MoveTo(guide, beyondEdge, Vec3::zero, duration, ELASTIC_OUT)
        ->ScaleTo(textBox, Vec3::zero, Vec3::one, duration, ELASTIC_OUT);
    textBox->transform->SetLocalScale(Vec3::zero);
}

void MenuTutorialLayer::SetGuideStyle(int style, const Ref<Sprite>& special) {
    const bool hasStyle = style >= 0 && std::cmp_less(style, guideSprites.size());
    if (special || hasStyle)
        guideHead->SetSprite(special ? special : guideSprites[style]);
    guide->SetActive(special || hasStyle);
}

void MenuTutorialLayer::HideElements() {
    for (const Ref<SceneObject>& each :
         {shade, vignetteElement->object, viewLockedObject, tutorialIndicator->object, guide})
        each->SetActive(false);
}

void MenuTutorialLayer::FadeTo(float alpha) {
    Get<Tessaly::ActionHandler>()->FadeTo(visuals->object, alpha, layerFadeTime);
}

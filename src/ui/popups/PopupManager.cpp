#include "ui/popups/PopupManager.h"

#include "core/TextUtility.h"
#include "core/actions/ActionHandler.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "race/ui/UIController.h"
#include "startup/splash/VersionText.h"
#include "ui/popups/PopupAnimator.h"
#include "ui/popups/QuestProgressPanel.h"

using enum Tessaly::EasingType;

namespace {

constexpr float animationTime = 0.18f;
constexpr float closingTime = 0.23f;
constexpr Vec3 hiddenScale{1.2f, 1.2f, 1.2f};
/// Below this time scale the game counts as paused.
constexpr float pausedTimeScale = 0.1f;
constexpr const char* waitingPopup = "LoadingPopup";

std::string PopupPath(const std::string& name) {
    return "Popups/" + name;
}

} // namespace

void PopupManager::Describe(Description<PopupManager>& d) {
    d.Field("questPanel", &PopupManager::questPanel, Mark::Required);
    d.Field("overlay", &PopupManager::overlay, Mark::Required);
    d.Field("popupBG", &PopupManager::popupBG, Mark::Required);
    d.Field("popupRoot", &PopupManager::popupRoot, Mark::Required);
    d.Field("readAhead", &PopupManager::readAhead);
    d.Field("AnimationCurve", &PopupManager::AnimationCurve);
    d.Field("AnimationCurveShopItems", &PopupManager::AnimationCurveShopItems);
    d.Field("AnimationSpeed", &PopupManager::AnimationSpeed);
}

void PopupManager::OnAwake() {
    for (Event<>* event : {&LevelManager::OnLevelLoaded, &UIController::OnRestartButton, &UIController::OnExitButton,
                           &UIController::OnRaceFinishedButton})
        event->Add(this, &PopupManager::HideProgressedQuests);
}

bool PopupManager::HasTemplate(const std::string& name) {
    return Content::Exists(PopupPath(name) + ".json");
}

Ref<PopupController> PopupManager::OpenPopup(const std::string& name, OpenCallback onOpen, CloseCallback onClose,
                                             bool isFullScreen) {
    const Ref<SceneObject> original = Assets::Load<SceneObject>(PopupPath(name));
    if (!original)
        return {};
    for (const Ref<SceneObject>& each : popupRoot->Children())
        each->SetActive(false);
    Actions().ClearActions();
    if (!LevelManager::Instance()->IsLevel())
        HideProgressedQuests();
    // The back key asks for some, too.
    if (!Button::IsAnswering() && !Input::KeyPressed(Key::Escape))
        Input::IgnoreHastyKeys();
    ShowBackdrop();

    if (!popupsDict[name]) {
        const Ref<SceneObject> made = SceneObject::Create(original, popupRoot);
        made->name = name;
        popupsDict[name] = made->Get<PopupController>();
    }
    const Ref<PopupController> popup = popupsDict[name];
    // Before anybody hears of it, so that they may close it or open another.
    currentOpenPopup = popup;
    popup->SetCloseCallback(std::move(onClose)).EnableCanvasGroup();
    Present(*popup, isFullScreen);
    if (onOpen)
        onOpen(popup);
    OnPopupOpened.Raise(name);
    return popup;
}

void PopupManager::ShowBackdrop() {
    constexpr float shownAlpha = 0.9f;
    const bool isShown = overlay->ActiveSelf() && popupBG->alpha > shownAlpha;
    overlay->SetActive(true);
    popupBG->blocksPointer = true;
    if (isShown)
        popupBG->alpha = 1;
    else
        Actions().FadeTo(popupBG->object, 0, 1, animationTime, EASE_OUT);
}

void PopupManager::Present(PopupController& popup, bool isFullScreen) {
    RectTransform& rect = *popup.Get<RectTransform>();
    if (isFullScreen) {
        rect.SetAnchors(Vec2::zero, Vec2::one);
        rect.SetPivot({0.5f, 0.5f});
        rect.SetOffsets(Vec2::zero, Vec2::zero);
    } else {
        rect.SetLocalPosition(Vec3::zero);
    }
    rect.SetLocalRotation(Quat::identity);
    rect.SetLocalScale(Vec3::one);
    popup.object->SetSiblingIndex(-1);

    Actions().FadeTo(popup.object, 0, 1, animationTime, EASE_OUT);
    if (!popup.Get<PopupAnimator>())
        Actions().ScaleTo(popup.object, hiddenScale, Vec3::one, animationTime, EASE_OUT);
    popup.object->SetActive(true);
}

void PopupManager::ClosePopup(bool isInstant) {
    Actions().ClearActions();
    const Popups closing = ShownPopups();
    currentOpenPopup = nullptr;
    if (closing.empty()) {
        Log::Info("no popups");
        Hide(closing);
        return;
    }
    popupBG->blocksPointer = false;
    for (const Ref<PopupController>& popup : closing)
        popup->DisableCanvasGroup();

    if (isInstant || Time::scale < pausedTimeScale) {
        Hide(closing);
    } else {
        for (const Ref<PopupController>& popup : closing) {
            Actions().FadeTo(popup->object, 0, animationTime, EASE_OUT);
            Actions().ScaleTo(popup->object, hiddenScale, animationTime, EASE_OUT);
        }
        Actions().FadeTo(popupBG->object, 0, animationTime, EASE_OUT);
        Actions().Delay(closingTime)->Func([this, closing] { Hide(closing); });
    }
    OnPopupClosed.Raise(closing);
}

void PopupManager::Hide(const Popups& popups) {
    for (const Ref<PopupController>& popup : popups)
        if (popup)
            popup->object->SetActive(false);
    popupBG->alpha = 0;
    overlay->SetActive(false);
}

void PopupManager::DestroyPopups() {
    popupsDict.clear();
    currentOpenPopup = nullptr;
    Actions().ClearActions();
    for (const Ref<SceneObject>& each : popupRoot->Children())
        each->Destroy();
    Hide({});
}

Ref<PopupController> PopupManager::TextPopup(const std::string& message, const std::string& header,
                                             CloseCallback onClose) {
    const Ref<PopupController> popup = OpenWithTexts("TextPopup", message, header, std::move(onClose));
    popup->EnableOkButton(true).EnableCloseButton(true);
    return popup;
}

Ref<PopupController> PopupManager::ConfirmationPopup(const std::string& message, const std::string& header,
                                                     CloseCallback onClose) {
    return OpenWithTexts("ConfirmationPopup", message, header, std::move(onClose));
}

Ref<PopupController> PopupManager::ErrorPopup(const std::string& message, const std::string& header,
                                              CloseCallback onClose) {
    if (IsPopupActiveWithHeaderAndContent(header, message)) {
        Log::Error("PopupManager: Refused to open a new popup with the same header/content again!");
        return {};
    }
    Log::Error("ErrorPopup = " + header + ": " + message);
    constexpr int versionSize = 80;
    const std::string version =
        TextUtility::ColorText(VersionText::GetVersionText(), TextUtility::LightBlueColor, versionSize);
    return OpenWithTexts("TextPopup", message + "\n\n" + version, header, std::move(onClose));
}

Ref<PopupController> PopupManager::ErrorPopup(const std::string& message) {
    return ErrorPopup(message, Texts::Of("POPUP_TITLE_ERROR"));
}

Ref<PopupController> PopupManager::WaitingPopup(const std::string& message, const std::string& header,
                                                CloseCallback onClose) {
    return OpenWithTexts(waitingPopup, message, header, std::move(onClose));
}

bool PopupManager::EndWaiting() {
    const bool isWaiting = IsPopupActiveWithName(waitingPopup);
    if (isWaiting)
        ClosePopup();
    return isWaiting;
}

Ref<PopupController> PopupManager::InputPopup(const std::string& message, const std::string& header,
                                              Function<void(std::optional<std::string>)> onClose) {
    const Ref<PopupController> popup = OpenWithTexts("InputPopup", message, header, {});
    popup->EnableCloseButton(true).SetCloseCallback([input = popup->input, onClose = std::move(onClose)](bool ok) {
        onClose(ok ? std::optional(input->GetText()) : std::nullopt);
    });
    popup->input->SetQuietly("");
    Ui::Focus(popup->input);
    return popup;
}

Ref<PopupController> PopupManager::OpenWithTexts(const std::string& name, const std::string& message,
                                                 const std::string& header, CloseCallback onClose) {
    const auto fill = [&](const Ref<PopupController>& popup) { popup->SetHeader(header).SetContentText(message); };
    return OpenPopup(name, fill, std::move(onClose));
}

bool PopupManager::IsPopupActive() const {
    return currentOpenPopup && currentOpenPopup->object->ActiveSelf();
}

bool PopupManager::IsPopupActiveWithName(std::string_view name) const {
    return currentOpenPopup && currentOpenPopup->object->name.starts_with(name);
}

bool PopupManager::IsPopupActiveWithHeaderAndContent(std::string_view header, std::string_view content) const {
    const Ref<PopupController>& popup = currentOpenPopup;
    return popup && popup->header && popup->header->GetText() == header &&
           (content.empty() || (popup->content && popup->content->GetText().contains(content)));
}

void PopupManager::ShowProgressedQuests(const std::vector<QuestData::QuestProgress>& progress) {
    questPanel->Show(progress);
}

void PopupManager::HideProgressedQuests() {
    questPanel->Hide();
}

void PopupManager::SetQuestRootActive(bool active) {
    questPanel->object->SetActive(active);
}

Tessaly::ActionHandler& PopupManager::Actions() const {
    return *Get<Tessaly::ActionHandler>();
}

PopupManager::Popups PopupManager::ShownPopups() const {
    Popups shown;
    for (const SceneObject* each : popupRoot->ChildView())
        if (each->ActiveSelf())
            shown.push_back(each->Get<PopupController>());
    return shown;
}

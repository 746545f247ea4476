#include "ui/popups/PopupManager.h"

#include "core/actions/ActionHandler.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"

using enum Tessaly::EasingType;

namespace {

constexpr float animationTime = 0.18f;
constexpr Vec3 hiddenScale{1.2f, 1.2f, 1.2f};

} // namespace

void PopupManager::Describe(Description<PopupManager>& d) {
    d.Field("overlay", &PopupManager::overlay);
    d.Field("popupRoot", &PopupManager::popupRoot);
}

Ref<PopupController> PopupManager::OpenPopup(const std::string& name, OpenCallback onOpen, CloseCallback onClose,
                                             bool isFullScreen) {
    const Ref<PopupController> popup = FindOrCreate(name);
    if (!popup)
        return {};
    for (const Ref<SceneObject>& each : popupRoot->Children())
        each->SetActive(false);
    if (isFullScreen) {
        RectTransform& rect = *popup->Get<RectTransform>();
        rect.SetAnchors(Vec2::zero, Vec2::one);
        rect.SetOffsets(Vec2::zero, Vec2::zero);
    }
    currentOpenPopup = popup;
    popup->SetCloseCallback(std::move(onClose));
    overlay->SetInteractable(true);
    overlay->blocksPointer = true;
    overlay->object->SetActive(true);
    popup->object->SetActive(true);

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(overlay->object, 1, animationTime, EASE_OUT);
    actions.ScaleTo(popup->object, hiddenScale, Vec3::one, animationTime, EASE_OUT);
    if (onOpen)
        onOpen(popup);
    return popup;
}

void PopupManager::ClosePopup(bool isInstant) {
    const Ref<PopupController> popup = std::exchange(currentOpenPopup, nullptr);
    if (!popup)
        return;
    overlay->SetInteractable(false);
    overlay->blocksPointer = false;

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    if (isInstant) {
        overlay->alpha = 0;
        overlay->object->SetActive(false);
        return;
    }
    actions.ScaleTo(popup->object, hiddenScale, animationTime, EASE_OUT);
    actions.FadeTo(overlay->object, 0, animationTime, EASE_OUT)->Disable(overlay->object);
}

Ref<PopupController> PopupManager::TextPopup(const std::string& message, const std::string& header,
                                             CloseCallback onClose) {
    return OpenWithTexts("TextPopup", message, header, std::move(onClose));
}

Ref<PopupController> PopupManager::ErrorPopup(const std::string& message, const std::string& header,
                                              CloseCallback onClose) {
    const Ref<PopupController>& open = currentOpenPopup;
    if (open && open->header && open->content && open->header->GetText() == header &&
        open->content->GetText() == message) {
        Log::Error("PopupManager: Refused to open a new popup with the same header/content again!");
        return {};
    }
    Log::Error("ErrorPopup = " + header + ": " + message);
    return TextPopup(message, header, std::move(onClose));
}

Ref<PopupController> PopupManager::WaitingPopup(const std::string& message, const std::string& header,
                                                CloseCallback onClose) {
    return OpenWithTexts("LoadingPopup", message, header, std::move(onClose));
}

Ref<PopupController> PopupManager::InputPopup(const std::string& message, const std::string& header,
                                              Function<void(std::optional<std::string>)> onClose) {
    const Ref<PopupController> popup = OpenWithTexts("InputPopup", message, header, {});
    popup->SetCloseCallback([input = popup->input, onClose = std::move(onClose)](bool ok) {
        onClose(ok ? std::optional(input->GetText()) : std::nullopt);
    });
    popup->input->SetQuietly("");
    Ui::Focus(popup->input);
    return popup;
}

Ref<PopupController> PopupManager::FindOrCreate(const std::string& name) {
    Ref<PopupController>& popup = popupsDict[name];
    if (!popup)
        if (const Ref<SceneObject> original = Assets::Load<SceneObject>("Popups/" + name))
            popup = SceneObject::Create(original, popupRoot)->Get<PopupController>();
    return popup;
}

Ref<PopupController> PopupManager::OpenWithTexts(const std::string& name, const std::string& message,
                                                 const std::string& header, CloseCallback onClose) {
    const Ref<PopupController> popup = OpenPopup(name, {}, std::move(onClose));
    popup->SetHeader(header).SetContentText(message).EnableOkButton(true).EnableCloseButton(true);
    return popup;
}

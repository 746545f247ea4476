#include "ui/popups/PopupController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "race/core/LevelManager.h"
#include "ui/popups/PopupManager.h"

void PopupController::Describe(Description<PopupController>& d) {
    d.Field("header", &PopupController::header);
    d.Field("content", &PopupController::content);
    d.Field("okButtonText", &PopupController::okButtonText);
    d.Field("input", &PopupController::input);
    d.Field("okButton", &PopupController::okButton);
    d.Field("closeButton", &PopupController::closeButton);
    d.Field("CloseOnOk", &PopupController::CloseOnOk);
    d.Field("ForceKeepOpen", &PopupController::ForceKeepOpen);
    d.Method("OkButton", &PopupController::OkButton);
    d.Method("OnClosePopup", &PopupController::OnClosePopup);
}

void PopupController::OnEnable() {
    if (okButtonText && !OkButtonTextOverwritten)
        okButtonText->SetText(Texts::Of("BUTTON_OK"));
}

PopupController& PopupController::SetHeader(const std::string& text) {
    if (header)
        header->SetText(text);
    return *this;
}

PopupController& PopupController::SetContentText(const std::string& text) {
    content->SetMarkup(true);
    content->SetText(text);
    return *this;
}

PopupController& PopupController::SetPlainContentText(const std::string& text) {
    content->SetMarkup(false);
    content->SetText(text);
    return *this;
}

PopupController& PopupController::SetOkButtonText(const std::string& text) {
    if (okButtonText) {
        okButtonText->SetText(text);
        OkButtonTextOverwritten = true;
    }
    return *this;
}

PopupController& PopupController::EnableOkButton(bool shown) {
    if (okButton)
        okButton->SetActive(shown);
    return *this;
}

PopupController& PopupController::EnableCloseButton(bool shown) {
    if (closeButton)
        closeButton->SetActive(shown);
    return *this;
}

PopupController& PopupController::ForcedPopup(bool hideOkButton, bool hideCloseButton) {
    ForceKeepOpen = true;
    return EnableOkButton(!hideOkButton).EnableCloseButton(!hideCloseButton);
}

PopupController& PopupController::SetCloseCallback(Function<void(bool)> callback) {
    closeCallback.Clear();
    if (callback)
        closeCallback.Add(this, std::move(callback));
    return *this;
}

CanvasGroup& PopupController::GetCanvasGroup() {
    const Ref<CanvasGroup> group = Get<CanvasGroup>();
    return group ? *group : *object->Add<CanvasGroup>();
}

PopupController& PopupController::TakeInput(bool takes) {
    CanvasGroup& group = GetCanvasGroup();
    group.SetInteractable(takes);
    group.blocksPointer = takes;
    return *this;
}

void PopupController::OkButton() {
    if (ForceKeepOpen || !CloseOnOk) {
        closeCallback.Raise(true);
        return;
    }
    if (LevelManager::Instance()->IsFtueLevel())
        DriverNameEntered.Raise();
    CloseAndAnswer(true);
}

void PopupController::OnClosePopup() {
    if (ForceKeepOpen)
        return;
    Log::Info("close popup");
    CloseAndAnswer(false);
}

void PopupController::CloseAndAnswer(bool ok) {
    // A copy, since who hears of the closing may open this popup again for another question.
    Event<bool> askers;
    askers.AddAll(closeCallback);
    PopupManager::Instance()->ClosePopup();
    askers.Raise(ok);
}

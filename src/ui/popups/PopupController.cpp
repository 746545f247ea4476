#include "ui/popups/PopupController.h"

#include "engine/describe/Description.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "ui/popups/PopupManager.h"

void PopupController::Describe(Description<PopupController>& d) {
    d.Field("header", &PopupController::header);
    d.Field("content", &PopupController::content);
    d.Field("input", &PopupController::input);
    d.Field("okButton", &PopupController::okButton);
    d.Field("closeButton", &PopupController::closeButton);
    d.Field("ForceKeepOpen", &PopupController::ForceKeepOpen);
    d.Method("OkButton", &PopupController::OkButton);
    d.Method("OnClosePopup", &PopupController::OnClosePopup);
}

PopupController& PopupController::SetHeader(const std::string& text) {
    if (header)
        header->SetText(text);
    return *this;
}

PopupController& PopupController::SetContentText(const std::string& text) {
    if (content)
        content->SetText(text);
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

PopupController& PopupController::SetCloseCallback(Function<void(bool)> callback) {
    closeCallback = std::move(callback);
    return *this;
}

void PopupController::Close(bool ok) {
    if (ForceKeepOpen && !ok)
        return;
    if (!ForceKeepOpen)
        PopupManager::Instance()->ClosePopup();
    // A copy, since the callback may open this popup again with another one.
    if (const Function<void(bool)> callback = closeCallback)
        callback(ok);
}

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class CanvasGroup;
class Text;
class TextInput;

/// The base of every popup: a header, a text and the buttons that close it. A popup is kept between its openings, and
/// so is all that a caller has set, but for the close callback and the label of the OK button.
class PopupController : public Component {
public:
    /// OK has closed a popup in the very first race, where the only one asks for the driver's name.
    static inline Event<> DriverNameEntered;

    static void Describe(Description<PopupController>& d);

    void OnEnable() override;
    void OnDisable() override { OkButtonTextOverwritten = false; }

    PopupController& SetHeader(const std::string& text);
    PopupController& SetContentText(const std::string& text);
    /// Shows markup as it is written: for a text with anything in it that a player wrote.
    PopupController& SetPlainContentText(const std::string& text);
    PopupController& SetOkButtonText(const std::string& text);
    PopupController& EnableOkButton(bool shown);
    PopupController& EnableCloseButton(bool shown);
    /// From now on only `PopupManager::ClosePopup` closes this popup, whoever opens it.
    PopupController& ForcedPopup(bool hideOkButton, bool hideCloseButton);
    /// Takes the place of all listeners of `closeCallback`.
    PopupController& SetCloseCallback(Function<void(bool ok)> callback);
    PopupController& EnableCanvasGroup() { return TakeInput(true); }
    PopupController& DisableCanvasGroup() { return TakeInput(false); }
    /// Added if the template has none.
    CanvasGroup& GetCanvasGroup();

    void OkButton();
    void OnClosePopup();

    // All of these may be missing but `content`, for a popup that is given a text.
    Ref<Text> header, content, okButtonText;
    Ref<TextInput> input;
    Ref<SceneObject> okButton, closeButton;
    bool CloseOnOk = true;
    /// Neither its own buttons nor the back key close it.
    bool ForceKeepOpen = false;
    /// True for OK, false for the close button.
    Event<bool> closeCallback;

private:
    PopupController& TakeInput(bool takes);
    void CloseAndAnswer(bool ok);

    bool OkButtonTextOverwritten = false;
};

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class Text;
class TextInput;

/// The base of every popup: a header, a text and the buttons that close it. All its pieces are optional.
class PopupController : public Component {
public:
    static void Describe(Description<PopupController>& d);

    PopupController& SetHeader(const std::string& text);
    PopupController& SetContentText(const std::string& text);
    PopupController& EnableOkButton(bool shown);
    PopupController& EnableCloseButton(bool shown);
    PopupController& SetCloseCallback(Function<void(bool ok)> callback);

    void OkButton() { Close(true); }
    void OnClosePopup() { Close(false); }

    Ref<Text> header, content;
    Ref<TextInput> input;
    Ref<SceneObject> okButton, closeButton;
    /// Its own buttons don't close it.
    bool ForceKeepOpen = false;

private:
    void Close(bool ok);

    Function<void(bool)> closeCallback;
};

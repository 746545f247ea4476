#pragma once

#include "engine/scene/Component.h"

#include <string>

/// What a button that opens a popup calls.
class OpenPopup : public Component {
public:
    static void Describe(Description<OpenPopup>& d);

    virtual void Open();
    /// Logs in again first, behind a waiting popup.
    void OpenWithLogin();

    std::string Popup;
    bool openFullScreen = false;
    /// A beginner is told that it is still locked.
    bool ftueGated = false;
};

/// What a button calls that closes the popup without giving an answer.
class ClosePopup : public Component {
public:
    static void Describe(Description<ClosePopup>& d);

    void OnPress();
};

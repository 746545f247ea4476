#pragma once

#include "core/SingletonBehaviour.h"
#include "ui/popups/PopupController.h"

#include <map>
#include <optional>
#include <string>

class CanvasGroup;

/// Shows one popup at a time over a darkened screen, in menus and races. A popup is made from the template
/// "Popups/NAME" on first use and kept. All of it runs in real time.
class PopupManager : public SingletonBehaviour<PopupManager> {
public:
    using OpenCallback = Function<void(Ref<PopupController>)>;
    /// Told whether the popup was closed with its OK button.
    using CloseCallback = Function<void(bool)>;

    static void Describe(Description<PopupManager>& d);

    /// Takes the place of the open popup, whose close callback is not called. Empty if there is no such template.
    Ref<PopupController> OpenPopup(const std::string& name, OpenCallback onOpen = {}, CloseCallback onClose = {},
                                   bool isFullScreen = false);
    void ClosePopup(bool isInstant = false);

    Ref<PopupController> TextPopup(const std::string& message, const std::string& header, CloseCallback onClose = {});
    /// Empty if the same error is showing already.
    Ref<PopupController> ErrorPopup(const std::string& message, const std::string& header = "Error",
                                    CloseCallback onClose = {});
    /// It stays until `ClosePopup`.
    Ref<PopupController> WaitingPopup(const std::string& message, const std::string& header,
                                      CloseCallback onClose = {});
    /// The callback gets what was typed, or nothing if the popup was closed without OK.
    Ref<PopupController> InputPopup(const std::string& message, const std::string& header,
                                    Function<void(std::optional<std::string>)> onClose);

    bool IsPopupActive() const { return static_cast<bool>(currentOpenPopup); }
    const Ref<PopupController>& CurrentOpenPopup() const { return currentOpenPopup; }

    /// The backdrop with the popups on it.
    Ref<CanvasGroup> overlay;
    Ref<SceneObject> popupRoot;

private:
    Ref<PopupController> FindOrCreate(const std::string& name);
    Ref<PopupController> OpenWithTexts(const std::string& name, const std::string& message, const std::string& header,
                                       CloseCallback onClose);

    std::map<std::string, Ref<PopupController>> popupsDict;
    Ref<PopupController> currentOpenPopup;
};

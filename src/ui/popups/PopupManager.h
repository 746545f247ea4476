#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/math/Curve.h"
#include "progression/quests/QuestData.h"
#include "ui/popups/PopupController.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

class QuestProgressPanel;

namespace Tessaly {
class ActionHandler;
}

/// Shows one popup at a time over a darkened screen, in menus and races. A popup is made from the template
/// "Popups/NAME" on first use and kept. All of it runs in real time.
class PopupManager : public SingletonBehaviour<PopupManager> {
public:
    using OpenCallback = Function<void(Ref<PopupController>)>;
    /// Told whether the popup was closed with its OK button.
    using CloseCallback = Function<void(bool)>;
    using Popups = std::vector<Ref<PopupController>>;

    /// Tells its name.
    static inline Event<std::string> OnPopupOpened;
    static inline Event<Popups> OnPopupClosed;

    static void Describe(Description<PopupManager>& d);
    static bool HasTemplate(const std::string& name);

    void OnAwake() override;

    /// Takes the place of the open popup, whose close callback is not called. Empty if there is no such template.
    Ref<PopupController> OpenPopup(const std::string& name, OpenCallback onOpen = {}, CloseCallback onClose = {},
                                   bool isFullScreen = false);
    /// No close callback is called.
    void ClosePopup(bool isInstant = false);
    /// Forgets all popups, and with them what callers have set.
    void DestroyPopups();

    Ref<PopupController> TextPopup(const std::string& message, const std::string& header, CloseCallback onClose = {});
    /// A question with a yes and a no.
    Ref<PopupController> ConfirmationPopup(const std::string& message, const std::string& header,
                                           CloseCallback onClose);
    /// Empty if the same error is showing already.
    Ref<PopupController> ErrorPopup(const std::string& message, const std::string& header, CloseCallback onClose = {});
    /// Under the header "Error", in the player's language.
    Ref<PopupController> ErrorPopup(const std::string& message);
    /// It stays until `EndWaiting`.
    Ref<PopupController> WaitingPopup(const std::string& message, const std::string& header,
                                      CloseCallback onClose = {});
    /// False if it is gone already: the player may have closed it, and opened another popup, which stays.
    bool EndWaiting();
    /// The callback gets what was typed, or nothing if the popup was closed without OK.
    Ref<PopupController> InputPopup(const std::string& message, const std::string& header,
                                    Function<void(std::optional<std::string>)> onClose);

    bool IsPopupActive() const;
    /// Also for the beginning of a name.
    bool IsPopupActiveWithName(std::string_view name) const;
    /// `content` may be any piece of the popup's text.
    bool IsPopupActiveWithHeaderAndContent(std::string_view header, std::string_view content) const;
    bool IsForcedPopup() const { return currentOpenPopup && currentOpenPopup->ForceKeepOpen; }
    const Ref<PopupController>& CurrentOpenPopup() const { return currentOpenPopup; }

    /// Slides in the quests that matter most after this progress. They stay until the player goes on.
    void ShowProgressedQuests(const std::vector<QuestData::QuestProgress>& progress);
    void HideProgressedQuests();
    void SetQuestRootActive(bool active);

    /// How a `PopupAnimator` scales its popup, and how much of the curve passes in a second.
    Curve AnimationCurve, AnimationCurveShopItems;
    float AnimationSpeed = 4;

private:
    Tessaly::ActionHandler& Actions() const;
    Popups ShownPopups() const;
    void ShowBackdrop();
    void Present(PopupController& popup, bool isFullScreen);
    void Hide(const Popups& popups);
    Ref<PopupController> OpenWithTexts(const std::string& name, const std::string& message, const std::string& header,
                                       CloseCallback onClose);

    Ref<QuestProgressPanel> questPanel;
    /// The canvas with all of the following on it; active only while something shows.
    Ref<SceneObject> overlay;
    Ref<CanvasGroup> popupBG;
    Ref<SceneObject> popupRoot;
    /// Templates so large that reading them at their first opening would stall the picture.
    std::vector<Ref<SceneObject>> readAhead;

    std::map<std::string, Ref<PopupController>> popupsDict;
    Ref<PopupController> currentOpenPopup;
};

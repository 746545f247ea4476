#pragma once

#include "core/Menus.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/time/DateTime.h"
#include "ui/menu/MenuStateItem.h"

#include <optional>
#include <string>
#include <vector>

class AnimatedButton;
class CanvasGroup;
class Image;
class MenuDisplay;
class TabController;
class TabItemController;

namespace Tessaly {
class ActionHandler;
}

/// Shows the screens of the main menu one at a time, and knows the way back. A screen is made from the template
/// "MenuStates/ID" on first use and kept while the scene lasts.
class MenuStateController : public Component {
public:
    using MenuStateType = MenuStateItem::MenuStateType;

    /// The home screen, for which "HOME" stands, too.
    static constexpr const char* defaultMenuState = Menus::home;

    /// The player goes on from the garage to what it was opened for.
    static inline Event<> OnGarageForward;
    /// A change begins. Tells the new id and the previous one.
    static inline Event<std::string, std::string> OnBeforeMenuStateChanged;
    /// These two come when the previous screen has faded, with its id and with the new one.
    static inline Event<std::string> OnMenuStateClosed, OnMenuStateChanged;
    /// Tells the id of the screen from which the player is about to go back.
    static inline Event<std::string> OnBackButton;

    /// What the menu opens when its scene starts. `nextStart` takes its place, if there is one.
    static inline std::string startMenuState = defaultMenuState;
    static inline std::string nextStart;

    static void Describe(Description<MenuStateController>& d);
    /// Empty outside the main menu.
    static const Ref<MenuStateController>& Instance() { return instance; }
    static bool HasTemplate(const std::string& id);

    /// Opens a screen from anywhere: outside the menu it loads the menu first. During a change only the last request
    /// counts, and waits for the end. `type` takes the place of the screen's own.
    ///
    /// "START_SINGLE_RACE", "START_TIME_TRIAL" and "START_CAREER_RACE" start races; "GARAGE_FORWARD" and "CLAN_OPEN"
    /// stand for other ids.
    static void OpenMenu(const std::string& id, std::optional<MenuStateType> type = {});
    /// Closes the popup, or else goes one screen back. At home it asks whether to quit.
    void BackInHierarchy();
    /// False if it was there already.
    bool LoadMenuState(const std::string& id);
    /// Empty if it isn't loaded.
    Ref<MenuStateItem> GetMenuState(const std::string& id) const;
    /// Also true for a screen that is still fading away.
    bool IsMenuStateOpen(const std::string& id) const;
    const std::string& CurrentMenuState() const { return currentMenuState; }
    bool IsChanging() const { return openingMenu; }
    /// Seconds since the last change began.
    float MenuTime() const;

    bool HasGarageForward() const { return !garageForwardMenuState.empty(); }
    void SetGarageForward(const std::string& id) { garageForwardMenuState = id; }

    void SetBarButtonsInteractable(bool interactable);
    void ShowTopBarWindow();
    void HideTopBarWindow();
    void ShowTopBarCurrencies();
    void HideTopBarCurrencies();
    void ToggleCurrencyShopLinks(bool active);
    void ShowMainTab();
    void HideMainTab();
    void HideMainTabImmediate();

    void OnCreate() override;
    void OnStart() override;
    void OnLateFrame() override;

    Ref<AnimatedButton> BackButton;
    std::string previousMenuState;
    /// The screen is of the type NO_NAV.
    bool preventNav = false;

private:
    static inline Ref<MenuStateController> instance;

    static void AskToLeaveRoom(const std::string& id, std::optional<MenuStateType> type);
    static void OpenMenuState(std::string id, std::optional<MenuStateType> type);
    static void OpenFromOutside(const std::string& id);

    Ref<MenuStateItem> Admit(const std::string& id);
    bool CanStay() const;
    void ChangeTo(MenuStateItem& state, MenuStateType type);
    void ActivateChangingStates();
    void RecordWayBack(MenuStateItem& state);
    void ShowDisplays(const MenuStateItem& state);
    void AnimateChange(const MenuStateItem& state);
    void FireEvent();
    void EndChange();
    void ShowUnlockedKart();
    void OnTabItemSelected(int index, const Ref<TabItemController>& tab);

    void GatherBarButtons();
    void ShowBars(MenuStateType type);
    /// Ends what the part was doing, so that the last call wins.
    static Tessaly::ActionHandler& RestartedActionsOf(const SceneObject& barPart);

    Ref<SceneObject> menuStateRoot;
    Ref<TabController> menuTabs;
    Ref<CanvasGroup> topBarCurrencies;
    Ref<SceneObject> topBarWindow;
    std::vector<Ref<SceneObject>> currencyMenuLinks;
    Ref<Image> backgroundImage1, backgroundImage2;
    /// Each may be missing.
    Ref<MenuDisplay> garage, chestDisplay, matchmakingDisplay;
    float animationLength = 0.18f;
    /// Screens that must not stall when they first open. They are made with the scene.
    std::vector<std::string> loadedAhead;

    OrderedMap<std::string, Ref<MenuStateItem>> menuStates;
    std::vector<Ref<AnimatedButton>> barButtons;
    std::string currentMenuState;
    std::string garageForwardMenuState;
    /// Where the player is going back to.
    std::string wayBack;
    DateTime menuChanged;
    bool openingMenu = false;
    std::optional<std::string> menuQueue;
    bool tabActive = true;
};

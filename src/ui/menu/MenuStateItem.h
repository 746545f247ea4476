#pragma once

#include "engine/scene/Component.h"

#include <string>

class Sprite;

/// Makes its object a screen of the main menu: it says what stands around the screen, and where back leads from it.
class MenuStateItem : public Component {
public:
    /// What the bars show. All but the last show the balances.
    enum class MenuStateType {
        /// The tabs, and links to the shop.
        TAB_MENU,
        EMPTY,
        /// The back button, the title, and links to the shop.
        WINDOW,
        /// As a window, but nothing leads elsewhere.
        NO_NAV,
        NO_TOP_BAR
    };

    static void Describe(Description<MenuStateItem>& d);

    /// A screen that can be returned to remembers the first way in, so that going back can't run in a circle.
    void SetPrevious(const std::string& id);
    /// Whether one of the displays stands behind the screen, in place of the flat background.
    bool ShowsDisplay() const { return showGarage || showChestDisplay || showMatchmakingDisplay; }

    /// The name of its template in "MenuStates".
    std::string ID;
    /// The key of the title in the top bar.
    std::string headerTranslationID;
    /// Back leads to `previousID`, and only without one to `parentID`.
    bool isMultiLink = false;
    std::string parentID;
    /// The screen from which this one was entered.
    std::string previousID;
    bool showGarage = false;
    bool showChestDisplay = false;
    bool showMatchmakingDisplay = false;
    bool requireBackendLogin = false;
    bool canBeReturnedTo = true;
    /// It celebrates something, and no press has asked for it.
    bool opensByItself = false;
    MenuStateType type = MenuStateType::WINDOW;
    Ref<Sprite> backgroundSprite;
    /// The back key does nothing here.
    bool DisableBackButton = false;
};

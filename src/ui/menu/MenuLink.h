#pragma once

#include "engine/base/Event.h"
#include "ui/menu/MenuStateItem.h"

#include <optional>

/// What a button that leads somewhere calls.
class MenuLink : public Component {
public:
    /// The player has pressed a link that leads into a race.
    static inline Event<> OnMenuStartRace;

    static void Describe(Description<MenuLink>& d);

    virtual void ActivateLink();

    /// An id for `MenuStateController::OpenMenu`, "BACK", a place in the shop ("SHOP_COINS"), or a web address.
    std::string menuState;
    /// The garage opens first, and leads on to the target.
    bool goThroughGarage = false;
    /// The garage leads on to nothing any more.
    bool clearGarage = false;
    std::optional<MenuStateItem::MenuStateType> menutypeOverride;

private:
    /// A career level that is raced online begins with the search for a match.
    std::string Target() const;
    void GoTo(const std::string& target) const;
};

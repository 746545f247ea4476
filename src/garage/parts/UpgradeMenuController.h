#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

/// The garage's page of all parts, where the player fits them to the selected kart and buys their next levels.
class UpgradeMenuController : public Component {
public:
    /// The part's name, and the coins and copies that its new level cost.
    static inline Event<std::string, int, int> OnPartUpgraded;
    /// A part was put on the selected kart or taken off.
    static inline Event<> OnPartEquipped;

    /// Empty until the garage has been shown.
    static const Ref<UpgradeMenuController>& Instance() { return instance; }

    /// Whether the page is showing.
    bool IsShown() const { return isShown; }

private:
    static inline Ref<UpgradeMenuController> instance;

    bool isShown = false;
};

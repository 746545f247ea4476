#pragma once

#include "backend/config/FeatureToggleHelper.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/PopupLinks.h"

// Links to what the operators can switch off. While it is off, they only say so. In content the switch is "feature".

/// False, with a hint to the player, while the feature is off.
bool RequireFeature(FeatureToggleType feature);

class MenuLinkWithFeatureToggle : public MenuLink {
public:
    static void Describe(Description<MenuLinkWithFeatureToggle>& d);

    void ActivateLink() override;

    FeatureToggleType type = FeatureToggleType::Clans;
};

class OpenPopupWithFeatureToggle : public OpenPopup {
public:
    static void Describe(Description<OpenPopupWithFeatureToggle>& d);

    void Open() override;

    FeatureToggleType type = FeatureToggleType::Clans;
};

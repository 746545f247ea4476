#pragma once

#include "engine/scene/Component.h"

#include <string>

class MenuLink;

/// On a button that starts an online race: it follows its link only once the backend has answered and races are open.
class MatchmakingButtonHelper : public Component {
public:
    static void Describe(Description<MatchmakingButtonHelper>& d);

    void OnEnable() override;
    void OnPress();

    /// Empty for the league.
    std::string QueueToJoin;

private:
    void OnChecked();
    void SetInteractable(bool interactable) const;

    /// Counts how often the button's screen has been opened: a late answer begins no race on the next visit.
    int visit = 0;
    Ref<MenuLink> menuLink;
    bool pressCareerRaceOnlyOnce = false;
    std::string maintenanceErrorLocalizationKey = "MAINTENANCE_ERROR_DESC";
};

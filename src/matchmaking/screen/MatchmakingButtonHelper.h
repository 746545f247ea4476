#pragma once

#include "engine/scene/Component.h"

#include <string>

class MenuLink;

/// On a button that starts an online race: it follows its link only once the backend has answered and races are open.
class MatchmakingButtonHelper : public Component {
public:
    static void Describe(Description<MatchmakingButtonHelper>& d);

    void OnEnable() override { SetInteractable(true); }
    void OnPress();

    /// Empty for the league.
    std::string QueueToJoin;

private:
    /// Ends with the visit to the button's screen.
    static Routine AskToWait();
    void OnChecked();
    void SetInteractable(bool interactable) const;

    Ref<MenuLink> menuLink;
    bool pressCareerRaceOnlyOnce = false;
    std::string maintenanceErrorLocalizationKey = "MAINTENANCE_ERROR_DESC";
};

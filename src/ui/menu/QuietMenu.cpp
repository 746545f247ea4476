#include "ui/menu/QuietMenu.h"

#include "core/widgets/FlyIn.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "progression/leagues/LeagueManager.h"
#include "social/profile/ProfileItem.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"

bool AreRewardsFlying() {
    // Only the menu has counters, and whoever waits for them may be in a race by now.
    const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance();
    return ProfileItem::AreTrophiesFlying() || (counters && counters->IsCounting()) || FlyIn::IsAnyFlying();
}

bool IsMenuQuiet() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    const LeagueManager& leagues = *LeagueManager::Instance();
    return menu && !menu->IsChanging() && !PopupManager::Instance()->IsPopupActive() && !TopLayer::IsOpen() &&
           !MenuTutorialController::Instance()->IsTutorial() && !leagues.HasNewLeague && !leagues.HasNewLevel &&
           !AreRewardsFlying();
}

void OpenWhenQuiet(Function<void()> open) {
    const Ref<MenuStateController> menu = MenuStateController::Instance();
    menu->Start([menu, open = std::move(open)]() -> Routine {
        co_await Until([menu] { return !menu->IsChanging(); });
        const MenuPlace place;
        co_await Until([&] { return IsMenuQuiet() || place.IsLeft(); });
        if (!place.IsLeft())
            open();
    });
}

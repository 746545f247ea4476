#include "ui/menu/QuietMenu.h"

#include "economy/currencies/CurrencyAnimationController.h"
#include "progression/leagues/LeagueManager.h"
#include "social/profile/ProfileItem.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"

bool IsMenuQuiet() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    const LeagueManager& leagues = *LeagueManager::Instance();
    return menu && !menu->IsChanging() && !PopupManager::Instance()->IsPopupActive() && !TopLayer::IsOpen() &&
           !MenuTutorialController::Instance()->IsTutorial() && !leagues.HasNewLeague && !leagues.HasNewLevel &&
           !ProfileItem::AreTrophiesFlying() && !CurrencyAnimationController::Instance()->IsCounting();
}

#include "ui/menu/MenuLink.h"

#include "core/Menus.h"
#include "economy/shop/ShopController.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/goals/RaceGoalManager.h"
#include "ui/menu/MenuStateController.h"

namespace {

void OpenShop(const std::string& target) {
    using enum ShopController::ShopCategory;
    if (target == "SHOP_COINS")
        ShopController::JumpToCategory = COINS;
    else if (target == "SHOP_DIAMONDS")
        ShopController::JumpToCategory = DIAMONDS;
    if (MenuStateController::Instance()->CurrentMenuState() != ShopController::menuState)
        MenuStateController::OpenMenu(ShopController::menuState);
    else if (const auto wanted = std::exchange(ShopController::JumpToCategory, std::nullopt))
        ShopController::Instance()->SelectCategory(*wanted);
}

} // namespace

void MenuLink::Describe(Description<MenuLink>& d) {
    d.Field("menuState", &MenuLink::menuState);
    d.Field("goThroughGarage", &MenuLink::goThroughGarage);
    d.Field("clearGarage", &MenuLink::clearGarage);
    d.Field("menutypeOverride", &MenuLink::menutypeOverride);
    d.Method("ActivateLink", &MenuLink::ActivateLink);
}

void MenuLink::ActivateLink() {
    if (menuState.starts_with("http")) {
        Device::OpenUrl(menuState);
        return;
    }
    const std::string target = Target();
    if (target != menuState)
        RaceGoalManager::Instance()->SetMultiplayerCareer(true);
    if (goThroughGarage) {
        MenuStateController::Instance()->SetGarageForward(target);
        MenuStateController::OpenMenu(Menus::garage);
    } else {
        GoTo(target);
    }
    if (menuState == Menus::garageForward || menuState == Menus::matchmaking || menuState == Menus::startCareerRace)
        OnMenuStartRace.Raise();
}

std::string MenuLink::Target() const {
    const Ref<CareerLevelDef>& level = GameManager::careerLevel;
    const bool isOnlineLevel = menuState == Menus::startCareerRace && level && level->gameType == GameType::MULTIPLAYER;
    return isOnlineLevel ? Menus::matchmaking : menuState;
}

void MenuLink::GoTo(const std::string& target) const {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (clearGarage)
        menu->SetGarageForward({});
    if (target.starts_with(ShopController::menuState)) {
        OpenShop(target);
    } else if (target == "BACK") {
        RaceGoalManager::Instance()->SetMultiplayerCareer(false);
        menu->BackInHierarchy();
    } else {
        MenuStateController::OpenMenu(target, menutypeOverride);
    }
}

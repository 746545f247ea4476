#include "progression/quests/QuestClaim.h"

#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* questPopup = "QuestPopup";

Routine ReopenPopup() {
    const Ref<MenuStateController> menu = MenuStateController::Instance();
    co_await Until([menu] { return !menu->IsChanging(); });
    // What the chest gave is to be seen on its way to the counters.
    co_await Until([] { return !CurrencyAnimationController::Instance()->IsCounting(); });
    const std::string screen = menu->CurrentMenuState();
    // The home screen may have something to say first.
    co_await Until([&] { return !PopupManager::Instance()->IsPopupActive() || menu->CurrentMenuState() != screen; });
    if (menu->CurrentMenuState() == screen && screen != ChestOpenMenuController::menuState)
        PopupManager::Instance()->OpenPopup(questPopup);
}

void ReopenAfterChest() {
    static Listener listener;
    ChestOpenMenuController::onViewClose.Remove(listener);
    listener = ChestOpenMenuController::onViewClose.Add([](bool toGarage) {
        ChestOpenMenuController::onViewClose.Remove(listener);
        if (!toGarage)
            MenuStateController::Instance()->Start(ReopenPopup());
    });
}

} // namespace

void QuestClaim::Start(const ChestClaim& claim) {
    const bool isInPopup = PopupManager::Instance()->IsPopupActiveWithName(questPopup);
    if (!claim.Start() || !isInPopup)
        return;
    PopupManager::Instance()->ClosePopup();
    ReopenAfterChest();
}

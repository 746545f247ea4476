#include "progression/quests/QuestClaim.h"

#include "economy/opening/ChestOpenMenuController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* questPopup = "QuestPopup";

void ReopenPopup() {
    if (MenuStateController::Instance()->CurrentMenuState() != ChestOpenMenuController::menuState)
        PopupManager::Instance()->OpenPopup(questPopup);
}

void ReopenAfterChest() {
    static Listener listener;
    ChestOpenMenuController::onViewClose.Remove(listener);
    listener = ChestOpenMenuController::onViewClose.Add([](bool toGarage) {
        ChestOpenMenuController::onViewClose.Remove(listener);
        if (!toGarage)
            OpenWhenQuiet(ReopenPopup);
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

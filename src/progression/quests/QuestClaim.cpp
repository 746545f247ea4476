#include "progression/quests/QuestClaim.h"

#include "economy/opening/ChestOpenMenuController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* questPopup = "QuestPopup";

/// On the screen that it was on, unless the player has gone on meanwhile.
void ReopenPopup(const std::string& screen) {
    if (MenuStateController::Instance()->CurrentMenuState() == screen)
        PopupManager::Instance()->OpenPopup(questPopup);
}

/// A claim may fail, and the next chest be another one.
void ReopenAfterChest(const std::string& screen, const std::string& chestName) {
    static Listener listener;
    ChestOpenMenuController::onViewClose.Remove(listener);
    listener = ChestOpenMenuController::onViewClose.Add([screen, chestName](bool toGarage) {
        ChestOpenMenuController::onViewClose.Remove(listener);
        if (!toGarage && ChestOpenMenuController::currentChestName == chestName)
            OpenWhenQuiet([screen] { ReopenPopup(screen); });
    });
}

} // namespace

void QuestClaim::Start(const ChestClaim& claim) {
    const bool isInPopup = PopupManager::Instance()->IsPopupActiveWithName(questPopup);
    const std::string screen = MenuStateController::Instance()->CurrentMenuState();
    if (!claim.Start() || !isInPopup)
        return;
    PopupManager::Instance()->ClosePopup();
    ReopenAfterChest(screen, claim.chestName);
}

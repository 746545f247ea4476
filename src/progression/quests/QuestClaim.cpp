#include "progression/quests/QuestClaim.h"

#include "economy/opening/ChestOpenMenuController.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* questPopup = "QuestPopup";

/// On the screen that it was on, unless the player has gone on meanwhile.
void ReopenPopup(const MenuPlace& place) {
    if (!place.IsLeft())
        PopupManager::Instance()->OpenPopup(questPopup);
}

/// A claim may fail, and the next chest be another one.
void ReopenAfterChest(const MenuPlace& place, const std::string& chestName) {
    static Listener listener;
    ChestOpenMenuController::onViewClose.Remove(listener);
    listener = ChestOpenMenuController::onViewClose.Add([place, chestName](bool toGarage) {
        ChestOpenMenuController::onViewClose.Remove(listener);
        if (!toGarage && ChestOpenMenuController::currentChestName == chestName)
            OpenWhenQuiet([place] { ReopenPopup(place); });
    });
}

} // namespace

void QuestClaim::Start(const ChestClaim& claim) {
    const bool isInPopup = PopupManager::Instance()->IsPopupActiveWithName(questPopup);
    const MenuPlace place;
    if (!claim.Start() || !isInPopup)
        return;
    PopupManager::Instance()->ClosePopup();
    ReopenAfterChest(place, claim.chestName);
}

/*
 * Runs the wardrobe screen. A selected tab makes LoadContent build a container of cards for each
 * shelf, and charItemButtons remembers which card stands for which item. A click goes through
 * Pick, which dresses the driver, offers the purchase if the item isn't owned, and refreshes the
 * note and the selection. Enabling the screen takes the driver out of the kart, and closing it
 * takes off what was only tried on and seats the driver again.
 */
#include "garage/drivers/CharacterMenuController.h"

#include "core/Extensions.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/purchase/PurchaseSkinHelper.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "garage/GarageCard.h"
#include "garage/SlotContainer.h"
#include "garage/drivers/CharacterSelector.h"
#include "garage/drivers/Wardrobe.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/TabController.h"
#include "ui/popups/PopupManager.h"

namespace {

CharacterSelector& Driver() {
    return *GarageController::Instance()->characterSelector;
}

/// The driver can't sit in the parked kart and stand on the deck at once.
void SetSeatTaken(bool isTaken) {
    // ShowSelectedKart comes first, so that the seat switched is that of the selected kart and not
    // of one shown before.
    KartSelector& kart = *GarageController::Instance()->kartSelector;
    kart.ShowSelectedKart();
    kart.GetCurrentKart().characterRoot->object->SetActive(isTaken);
}

} // namespace

void CharacterMenuController::Describe(Description<CharacterMenuController>& d) {
    d.Field("tabController", &CharacterMenuController::tabController, Mark::Required);
    d.Field("scrollRect", &CharacterMenuController::scrollRect, Mark::Required);
    d.Field("contentRoot", &CharacterMenuController::contentRoot, Mark::Required);
    d.Field("itemButtonTemplate", &CharacterMenuController::itemButtonTemplate, Mark::Required);
    d.Field("slotContainerTemplate", &CharacterMenuController::slotContainerTemplate, Mark::Required);
    d.Field("note", &CharacterMenuController::note, Mark::Required);
    d.Field("noteTitle", &CharacterMenuController::noteTitle, Mark::Required);
    d.Field("noteWords", &CharacterMenuController::noteWords, Mark::Required);
    d.Field("purchaseSkinHelper", &CharacterMenuController::purchaseSkinHelper, Mark::Required);
    d.Method("OpenEmoteSelector", &CharacterMenuController::OpenEmoteSelector);
}

void CharacterMenuController::OnStart() {
    // Tells OnEnable that the tabs are set up. Until then it leaves the loading to the tab
    // selection below.
    hasStarted = true;
    // Listens before the first tab is selected, so that this selection already loads its content.
    tabController->OnTabSelected.Add(this, &CharacterMenuController::OnTabSelected);
    tabController->SelectFirstTab();
    purchaseSkinHelper->OnPurchased.Add(this, &CharacterMenuController::RefreshCurrent);
}

void CharacterMenuController::OnEnable() {
    // Marks are followed only while the screen is enabled; OnDisable removes the listener before
    // its early return, so the two stay paired.
    NewItemNotificationController::OnMarksChanged.Add(this, &CharacterMenuController::RefreshMarks);
    Driver().ShowStoredLook();
    SetSeatTaken(false);
    note->SetActive(false);
    purchaseSkinHelper->object->SetActive(false);
    // On a later opening no tab is newly selected, so the content is loaded again here to match
    // what the player owns by now.
    if (hasStarted)
        LoadContent(tabController->SelectedTab());
}

void CharacterMenuController::OnDisable() {
    NewItemNotificationController::OnMarksChanged.Remove(this, &CharacterMenuController::RefreshMarks);
    // When the scene ends, this screen goes without having been closed.
    if (object->ActiveSelf() || !GarageController::Instance())
        return;
    Driver().UnequipTemporary();
    SetSeatTaken(true);
}

void CharacterMenuController::OpenEmoteSelector() {
    PopupManager::Instance()->OpenPopup("EmoteSelectorPopup");
}

void CharacterMenuController::OnTabSelected(int, Ref<TabItemController>) {
    LoadContent(tabController->SelectedTab());
    scrollRect->SetPosition({0, 1});
}

// Rebuilds the cards from nothing. The list is cleared along with the objects, since the refreshes
// walk through it and must not meet cards of the former tab. They run last, when all shelves are
// filled.
void CharacterMenuController::LoadContent(std::string_view tab) {
    Extensions::DestroyChildren(*contentRoot);
    charItemButtons.clear();
    for (const auto& [headerKey, items] : Wardrobe::ShelvesOf(tab))
        AddContainer(items, headerKey);
    RefreshEquipped();
    RefreshMarks();
}

void CharacterMenuController::AddContainer(const std::vector<Item>& items, const std::string& headerKey) {
    std::vector<Ref<SceneObject>> cards;
    for (const Item& item : items) {
        const bool isLocked = !Wardrobe::CanWear(*item);
        // The card starts under the content root and moves into its container once the whole shelf
        // has been made.
        const Ref<GarageCard> card = CreateFrom(itemButtonTemplate, contentRoot);
        card->object->name = item->name;
        // The deal mark needs the lock as well, so an owned item that is among today's deals shows
        // none.
        card->Set({.picture = item->menuIcon,
                   .name = item->GetLocalizedName(),
                   .rarity = item->rarity,
                   .isLocked = isLocked,
                   .isOnSale = isLocked && DailyDealManager::Instance()->GetDailyPropIndex(item->name) >= 0,
                   .tint = item->GetSpriteColor()},
                  [this, card, item] {
                      // Card and item are captured by value, because the loop's references are
                      // gone by the time of a click.
                      Pick(item);
                      card->ShakeSale();
                  });
        charItemButtons.push_back({card, item});
        cards.push_back(card->object);
    }
    CreateFrom(slotContainerTemplate, contentRoot)->SetContentLocalized(headerKey, cards);
}

// Owned items are worn and count as seen; any other is put on as temporary, which OnDisable takes
// off again. The driver is dressed before the note and the selection are refreshed, because both
// ask the driver about the result.
void CharacterMenuController::Pick(const Item& item) {
    const bool canWear = Wardrobe::CanWear(*item);
    if (canWear)
        NewItemNotificationController::Instance()->CustomizationItemSeen(item->name);
    Driver().SelectDef(item, !canWear);
    purchaseSkinHelper->object->SetActive(!canWear);
    if (!canWear)
        purchaseSkinHelper->SetCustomizationDef(item);
    ShowNoteOn(item);
    RefreshEquipped();
}

void CharacterMenuController::RefreshCurrent() {
    // After a purchase the note may speak of a lock that is gone. The whole tab is rebuilt, since
    // lock, deal mark and tint are set only when a card is made.
    note->SetActive(false);
    LoadContent(tabController->SelectedTab());
}

// Collects up to two reasons. An item that is neither owned nor visible gets both, one per line;
// one that is owned and visible gets none, and the note is hidden.
void CharacterMenuController::ShowNoteOn(const Item& item) const {
    std::vector<std::string> lines;
    if (!Wardrobe::CanWear(*item))
        lines.push_back(Texts::Of("TOOLTIP_LOOKS_CHEST"));
    if (Driver().IsCovered(item))
        lines.push_back(Texts::Of("WARDROBE_COVERED"));
    note->SetActive(!lines.empty());
    noteTitle->SetText(item->GetLocalizedName());
    noteWords->SetText(Extensions::Join(lines, "\n"));
}

void CharacterMenuController::RefreshEquipped() const {
    // Goes over all cards, as putting on one item can take off another.
    for (const auto& [card, item] : charItemButtons)
        card->SetSelected(Driver().IsEquipped(item));
}

void CharacterMenuController::RefreshMarks() {
    using Wardrobe::NewItemCount;
    // Cards exist only for the open tab, while the counts below cover five categories whichever
    // tab is open. The counts are told apart by position alone, so their order matters.
    for (const auto& [card, item] : charItemButtons)
        card->SetNewState(Wardrobe::IsNew(*item));
    tabController->UpdateCategoryIndicators(NewItemCount("SKIN"), NewItemCount("HEADWEAR"), NewItemCount("ACCESSORY"),
                                            NewItemCount("UPPER_BODY"), NewItemCount("LOWER_BODY"));
}

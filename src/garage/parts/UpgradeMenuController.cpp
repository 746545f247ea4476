/*
 * Runs the garage's page of part tiles and what follows from them: equipping, upgrading and
 * celebrating. Opening the page builds the tiles; pressing one selects it and opens the upgrade
 * popup, whose callbacks lead back to BuyUpgrade or OnEquipPartButton. Equipment changes made
 * here, in the swap popup or in the kart's slots all meet in OnEquipmentChanged, which republishes
 * the kart, redraws the tiles and raises OnPartEquipped. A finished purchase raises
 * OnPartUpgraded, plays the effects and, if the kart gained a level, starts a delayed popup.
 */
#include "garage/parts/UpgradeMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/widgets/FlyIn.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "garage/karts/KartSelector.h"
#include "garage/panels/KartLevelPopupHelper.h"
#include "garage/panels/KartPanelController.h"
#include "garage/parts/GarageEquippedPartsHelper.h"
#include "garage/parts/PartSelectController.h"
#include "garage/parts/UpgradeButtonController.h"
#include "garage/parts/UpgradePopupHelper.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/TutorialUITarget.h"

#include <algorithm>
#include <tuple>

namespace {

// In seconds, and shared by the effect on the kart and the banner, so that both end together.
constexpr float upgradeEffectTime = 2;

const std::string& SelectedKartID() {
    return KartManager::Instance()->GetSelectedKart()->kartID;
}

/// The player's own first, and the common before the rare.
std::vector<Ref<PartDef>> PartsInOrder() {
    std::vector<Ref<PartDef>> parts;
    // Names without a definition are left out, so every part in the result can be dereferenced.
    for (const std::string& name : Shared::GetPartList())
        if (Ref<PartDef> part = PartHelper::Instance()->GetPart(name))
            parts.push_back(std::move(part));
    std::ranges::sort(parts, {}, [me = User::Me()](const Ref<PartDef>& part) {
        // False sorts before true, so the negated test puts owned parts first: an owned rare part
        // comes before a common one the player lacks. The name settles ties and keeps the order
        // the same on each opening.
        return std::tuple(!me->GetPart(part->Name()), part->Rarity, std::string_view(part->Name()));
    });
    return parts;
}

/// The record of the kart that gains experience from this part.
BackendCar ExperienceKartOf(const std::string& partName) {
    const std::shared_ptr<User> me = User::Me();
    const BackendCar* car = me->GetBackendCar(Shared::GetPartCar(partName).Name);
    // Returned by value, because BuyUpgrade needs the state from before the purchase after the
    // player's record has moved on. Without a record it is a default one.
    return car ? *car : BackendCar();
}

bool IsPlayerUndisturbed() {
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    // The tutorial controller may be absent, which counts as no tutorial.
    return !PopupManager::Instance()->IsPopupActive() && !(tutorial && tutorial->IsTutorial()) && !FlyIn::IsAnyFlying();
}

} // namespace

void UpgradeMenuController::Describe(Description<UpgradeMenuController>& d) {
    d.Field("menuRoot", &UpgradeMenuController::menuRoot, Mark::Required);
    d.Field("scrollView", &UpgradeMenuController::scrollView, Mark::Required);
    d.Field("tiles", &UpgradeMenuController::tiles);
    d.Field("upgradeEffectTemplate", &UpgradeMenuController::upgradeEffectTemplate, Mark::Required);
    d.Field("xpParticleTemplate", &UpgradeMenuController::xpParticleTemplate, Mark::Required);
    d.Field("xpParticleParent", &UpgradeMenuController::xpParticleParent, Mark::Required);
    d.Field("xpTarget", &UpgradeMenuController::xpTarget, Mark::Required);
    d.Field("banner", &UpgradeMenuController::banner, Mark::Required);
    d.Field("bannerText", &UpgradeMenuController::bannerText, Mark::Required);
}

void UpgradeMenuController::OnEnable() {
    GarageEquippedPartsHelper::OnPartRemoved.Add(this, &UpgradeMenuController::OnEquipmentChanged);
    PartSelectController::OnSelectedPart.Add(this, &UpgradeMenuController::OnSelectedPart);
    NewItemNotificationController::OnMarksChanged.Add(this, &UpgradeMenuController::RefreshIndicators);
    Backend::OnBackendUpdate.Add(this, &UpgradeMenuController::RefreshParts);
    // Whatever state the banner was left in, it starts out hidden.
    banner->SetActive(false);
}

void UpgradeMenuController::OnDisable() {
    GarageEquippedPartsHelper::OnPartRemoved.Remove(this, &UpgradeMenuController::OnEquipmentChanged);
    PartSelectController::OnSelectedPart.Remove(this, &UpgradeMenuController::OnSelectedPart);
    NewItemNotificationController::OnMarksChanged.Remove(this, &UpgradeMenuController::RefreshIndicators);
    Backend::OnBackendUpdate.Remove(this, &UpgradeMenuController::RefreshParts);
    // Or a tutorial would take it for open when the garage returns.
    if (menuRoot)
        menuRoot->SetActive(false);
}

// The page

bool UpgradeMenuController::IsShown() const {
    return menuRoot->ActiveInHierarchy();
}

void UpgradeMenuController::SetActive(bool active, bool byPlayer) {
    // Repeated calls end here, so an open page is not rebuilt and the tutorial is not asked twice.
    // This looks at the root's own switch, not at whether its parents are active as IsShown does.
    if (menuRoot->ActiveSelf() == active)
        return;
    menuRoot->SetActive(active);
    // Built anew on every opening, as parts gained since the last one change the order.
    if (active)
        InitUpgradeButtons();
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    // Only the player's own opening or closing moves tutorials along; a change made by code stays
    // silent.
    if (!byPlayer || !tutorial)
        return;
    if (!active)
        tutorial->CheckTutorials(true);
    else if (tutorial->IsTutorial())
        tutorial->CheckOnceLaidOut();
}

void UpgradeMenuController::InitUpgradeButtons() {
    // Cleared together with the tiles it points to. AddButton also relies on the map being empty
    // to recognise the first tile.
    buttons.clear();
    tiles.Clear();
    const std::vector<Ref<PartDef>> parts = PartsInOrder();
    for (const Ref<PartDef>& part : parts)
        AddButton(part->Name());
    scrollView->SetPosition({0, 1});
    // There may be no parts at all, and front() on an empty list is undefined.
    if (!parts.empty())
        SelectDisplayPart(parts.front()->Name());
}

void UpgradeMenuController::AddButton(const std::string& partName) {
    const Ref<UpgradeButtonController> tile = tiles.Add<UpgradeButtonController>();
    tile->object->name = partName;
    // The map gets its entry at the end of this method, so it is empty for the first tile alone.
    // Storing the tile any earlier would leave the tutorial without its target.
    tile->Get<TutorialUITarget>()->elementID = buttons.empty() ? "FIRST_PART" : "";
    // The name is captured by copy, since the callback outlives the reference passed in.
    const auto open = [this, partName] {
        SelectDisplayPart(partName);
        OnUpgradePartButton(partName);
    };
    tile->Init(partName, open, [this, partName] { OnEquipPartButton(partName); });
    buttons[partName] = tile;
}

void UpgradeMenuController::SelectDisplayPart(const std::string& partName) const {
    // Goes through all tiles, so selecting one also clears the one before. A name without a tile
    // clears them all.
    for (const auto& [name, tile] : buttons)
        tile->SetSelected(name == partName);
}

void UpgradeMenuController::RefreshParts() {
    // A page closed through SetActive can skip this, because opening it again builds fresh tiles.
    if (IsShown())
        for (const auto& [name, tile] : buttons)
            tile->UpdateUI();
}

void UpgradeMenuController::RefreshIndicators() {
    for (const auto& [name, tile] : buttons)
        tile->RefreshIndicator();
}

void UpgradeMenuController::OnUpgradePartButton(const std::string& partName) {
    PopupManager::Instance()->OpenPopup("UpgradePopup", [&](const Ref<PopupController>& popup) {
        popup->SetHeader(PartHelper::Instance()->GetPart(partName)->GetFriendlyName());
        // These callbacks run after this method has returned, so they hold copies of the name and
        // a Ref to the menu instead of references to locals.
        popup->Get<UpgradePopupHelper>()->SetData(
            partName, [self = Ref(this), partName] { self->BuyUpgrade(partName); },
            [self = Ref(this), partName] { self->OnEquipPartButton(partName); },
            User::Me()->IsPartSelected(SelectedKartID(), partName));
    });
}

// Equipping

void UpgradeMenuController::OnEquipPartButton(const std::string& partName) {
    // Works as a switch: a part that is on comes off, and one that is off goes on if there is
    // room. A part the player does not own is ignored.
    const std::shared_ptr<User> me = User::Me();
    const BackendPart* owned = me->GetPart(partName);
    if (!owned)
        return;
    std::vector<BackendPart> equipped = me->GetSelectedParts(SelectedKartID());
    // Removing doubles as the test: if something was erased, the part was equipped, and the
    // shortened list is already the one to save.
    const bool wasEquipped =
        std::erase_if(equipped, [&](const BackendPart& each) { return each.Name == partName; }) > 0;
    // With all slots taken, the choice passes to the popup. PartSelectController saves the new
    // list itself and raises OnSelectedPart, which brings control back to the method of that name
    // here, so nothing is saved or announced yet.
    if (!wasEquipped && equipped.size() >= slotCount) {
        PopupManager::Instance()->OpenPopup("PartSelectorPopup")->Get<PartSelectController>()->Init(equipped, *owned);
        return;
    }
    if (!wasEquipped)
        equipped.push_back(*owned);
    me->SelectPartsForKart(SelectedKartID(), equipped);
    OnSelectedPart(partName);
}

void UpgradeMenuController::OnSelectedPart(const std::string& partName) {
    // Reached directly after equipping or removing, and through the event after a swap, so both
    // ways end with the same selection and the same announcements.
    SelectDisplayPart(partName);
    OnEquipmentChanged();
}

void UpgradeMenuController::OnEquipmentChanged() {
    KartSelector::PublishSelectedKart();
    RefreshParts();
    // Raised for removals as well as additions, and last, once the kart and the tiles are up to
    // date. The kart's slots and the tab's dot redraw on it.
    OnPartEquipped.Raise();
}

// Upgrading

void UpgradeMenuController::BuyUpgrade(const std::string& partName) {
    const std::shared_ptr<User> me = User::Me();
    const BackendPart* owned = me->GetPart(partName);
    // Null both for a part not owned and for one at its top level, so the test of the price below
    // also covers the record whose count is read after it.
    const PartUpgradePrice* price = owned ? owned->NextUpgradePrice() : nullptr;
    if (!price || owned->Count < price->parts) {
        PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_UPGRADE_PARTS"));
        return;
    }
    // The price and the kart's record are copied before the purchase starts. By the time the reply
    // arrives the player's data may have been replaced, and the old level is needed to notice a
    // gain.
    const auto onEnd = [this, partName, paid = *price, before = ExperienceKartOf(partName)](bool bought) {
        if (!bought)
            return;
        // Comes before the check on the menu, since the upgrade is real and others have to hear of
        // it even if the player has left the garage.
        KartSelector::PublishSelectedKart();
        OnPartUpgraded.Raise(partName, paid.coins, paid.parts);
        // The player may have left without waiting.
        if (!IsActiveAndEnabled())
            return;
        CelebrateUpgrade(partName);
        // One announcement waits at a time and none is lost: it keeps the record from before the
        // first upgrade and reads the new level only when it opens. If the kart goes from level 3
        // to 4, and to 5 during the wait, a single popup covers 3 to 5.
        if (ExperienceKartOf(partName).Level > before.Level && !announcingLevel.Running())
            announcingLevel = Start(AnnounceKartLevel(before));
    };
    // Only coins are listed as a price. The copies of the part were checked above, and the backend
    // is sent just the part's name.
    Purchase{.owner = this,
             .prices = {{Currency::coins, price->coins}},
             .send = [partName](HttpCallback reply) { Backend::Instance()->UpgradePart(partName, std::move(reply)); },
             .waitingKey = "POPUP_PURCHASE_UPGRADE",
             .waitingTitleKey = "POPUP_PURCHASE_PROGRESS",
             .errorKey = "ERRORPOPUP_UPGRADE_FAILED",
             .onEnd = onEnd}
        .Start();
}

void UpgradeMenuController::CelebrateUpgrade(const std::string& partName) {
    // A copy, and the dereference relies on the part being owned, which BuyUpgrade has checked
    // before the purchase.
    const BackendPart part = *User::Me()->GetPart(partName);
    SpawnUpgradeEffect(part.partDef()->GetFriendlyName(), UpgradeButtonController::ShownLevel(part));
    // The effect on the kart and the banner play regardless, but what follows starts at a tile and
    // needs the page open.
    if (!IsShown())
        return;
    Pulse(buttons.at(partName)->icon->object);
    if (xpTarget->ActiveInHierarchy())
        ShowXpAnimation(partName);
}

void UpgradeMenuController::ShowXpAnimation(const std::string& partName) const {
    constexpr int particlesToSpawn = 7;
    // The icons start at the part's own tile, and each arrival pulses the target, which is
    // captured by copy because the flight outlasts this call.
    FlyIn{.icon = xpParticleTemplate,
          .parent = xpParticleParent,
          .from = buttons.at(partName)->icon->transform->Position(),
          .target = xpTarget->transform,
          .count = particlesToSpawn,
          .peakScale = {1.2f, 1.5f},
          .onArrival = [target = xpTarget] { Pulse(target); }}
        .Play();
}

void UpgradeMenuController::SpawnUpgradeEffect(const std::string& name, int level) {
    const GarageController& garage = *GarageController::Instance();
    SceneObject::Create(upgradeEffectTemplate, garage.kartRoot)->DestroyAfter(upgradeEffectTime);
    garage.kartSelector->Cheer();
    bannerText->SetText(fmt::format("{} <color=YellowLight>{}</color>", name, KartInfoController::LevelText(level)));
    // An earlier banner's routine would otherwise still hide the banner at its own time: after a
    // second upgrade 1.5 s later, the new text would vanish after half a second.
    showingBanner.Stop();
    showingBanner = Start(ShowBanner());
}

Routine UpgradeMenuController::ShowBanner() {
    // Off and on again, so that a banner still showing from the last upgrade is activated afresh.
    banner->SetActive(false);
    banner->SetActive(true);
    co_await Seconds(upgradeEffectTime);
    banner->SetActive(false);
}

// It takes no other popup's place: that may be the wait for the next upgrade.
Routine UpgradeMenuController::AnnounceKartLevel(BackendCar before) {
    // One second longer than upgradeEffectTime, so the banner is gone before the popup comes. The
    // record is taken by value because the routine outlives its caller across the waits.
    constexpr float delay = 3;
    co_await Seconds(delay);
    // Waits as long as it takes for popups, tutorials and flying icons to end.
    if (!IsPlayerUndisturbed())
        co_await Until(IsPlayerUndisturbed);
    // The player may have gone to another menu during the waits, and the announcement is then
    // dropped.
    if (MenuStateController::Instance()->CurrentMenuState() != Menus::garage)
        co_return;
    // The old level and experience come from the copy, but the new level is read only now, so it
    // includes upgrades made during the wait.
    PopupManager::Instance()
        ->OpenPopup("KartLevelPopup")
        ->Get<KartLevelPopupHelper>()
        ->SetData(before.Name, before.Level, KartManager::Instance()->GetKartLevel(before.Name), before.CurrentXP(),
                  before.RequiredXP);
}

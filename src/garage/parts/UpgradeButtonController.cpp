/*
 * Draws a part's tile in one of three states: a free slot, a part the player lacks, or an owned
 * part with its level and stock. Init and ShowFreeSlot set the part and then call UpdateUI, which
 * reads the player's record afresh, so callers can repeat UpdateUI whenever that record changes.
 * The equip mark and the new-part mark have refreshes of their own, for changes that leave the
 * rest of the tile alone. Presses go to the callbacks given to Init, and the tile itself changes
 * no equipment and buys nothing.
 */
#include "garage/parts/UpgradeButtonController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "core/widgets/FloatAnimation.h"
#include "engine/assets/Theme.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/GarageCard.h"
#include "garage/panels/KartPanelController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "ui/marks/NewItemNotificationController.h"

void UpgradeButtonController::Describe(Description<UpgradeButtonController>& d) {
    d.Field("icon", &UpgradeButtonController::icon, Mark::Required);
    d.Field("bg", &UpgradeButtonController::bg, Mark::Required);
    d.Field("upgradeBar", &UpgradeButtonController::upgradeBar, Mark::Required);
    d.Field("partNameText", &UpgradeButtonController::partNameText, Mark::Required);
    d.Field("levelText", &UpgradeButtonController::levelText, Mark::Required);
    d.Field("countText", &UpgradeButtonController::countText, Mark::Required);
    d.Field("normalRoot", &UpgradeButtonController::normalRoot, Mark::Required);
    d.Field("emptyRoot", &UpgradeButtonController::emptyRoot, Mark::Required);
    d.Field("openRoot", &UpgradeButtonController::openRoot, Mark::Required);
    d.Field("lockedRoot", &UpgradeButtonController::lockedRoot, Mark::Required);
    d.Field("selectionVisuals", &UpgradeButtonController::selectionVisuals, Mark::Required);
    d.Field("equipVisuals", &UpgradeButtonController::equipVisuals, Mark::Required);
    d.Field("newPartIndicator", &UpgradeButtonController::newPartIndicator, Mark::Required);
    d.Field("upgradeVisuals", &UpgradeButtonController::upgradeVisuals);
    d.Field("bobbing", &UpgradeButtonController::bobbing, Mark::Required);
    d.Field("lockedMaterial", &UpgradeButtonController::lockedMaterial);
    d.Field("lockedColor", &UpgradeButtonController::lockedColor);
    d.Field("collectingColor", &UpgradeButtonController::collectingColor);
    d.Field("upgradeColor", &UpgradeButtonController::upgradeColor);
    d.Field("maxColor", &UpgradeButtonController::maxColor);
    d.Method("OnButtonPressed", &UpgradeButtonController::OnButtonPressed);
    d.Method("OnEquipPressed", &UpgradeButtonController::OnEquipPressed);
}

int UpgradeButtonController::ShownLevel(const BackendPart& part) {
    // The record's level 0 is shown as level 1.
    return part.GetCurrentLevelUI() + 1;
}

Color UpgradeButtonController::ColorOf(const PartDef& part) {
    // Common parts take a theme colour of their own instead of the card's tile colour.
    return part.Rarity == Rarity::COMMON ? Theme::ColorOf("TealDeep") : GarageCard::TileColorOf(part.Rarity);
}

void UpgradeButtonController::Init(const std::string& partName, Function<void()> onPress, Function<void()> onEquip) {
    onButtonPress = std::move(onPress);
    onEquipPress = std::move(onEquip);
    part = PartHelper::Instance()->GetPart(partName);
    // Not fatal: the part stays null, and UpdateUI then draws the tile as a free slot.
    if (!part)
        Log::Error("part not found: " + partName);
    UpdateUI();
}

void UpgradeButtonController::ShowFreeSlot() {
    part = nullptr;
    UpdateUI();
}

void UpgradeButtonController::UpdateUI() {
    normalRoot->SetActive(bool(part));
    emptyRoot->SetActive(!part);
    // All that follows needs the part's definition.
    if (!part)
        return;
    const std::shared_ptr<User> me = User::Me();
    // Null for a part the player lacks. Such a tile still shows name and icon, but with the locked
    // material and colour, and ShowStock is skipped because there is no record to read a level or
    // count from.
    const BackendPart* owned = me->GetPart(part->Name());
    partNameText->SetText(part->GetFriendlyName());
    icon->SetSprite(part->Icon);
    icon->SetMaterial(owned ? nullptr : lockedMaterial);
    bg->SetColor(owned ? ColorOf(*part) : lockedColor);
    openRoot->SetActive(owned != nullptr);
    lockedRoot->SetActive(!owned);
    // The check on the record comes first, as the name passed to CanUpgrade is read from it.
    for (const Ref<SceneObject>& each : upgradeVisuals)
        each->SetActive(owned && me->CanUpgrade(owned->Name, true));
    if (owned)
        ShowStock(*owned);
    RefreshEquipStatus();
    RefreshIndicator();
}

void UpgradeButtonController::ShowStock(const BackendPart& owned) const {
    using RichTextExtensions::GetCurrencyString;
    levelText->SetText(KartInfoController::LevelText(ShownLevel(owned)));
    const PartUpgradePrice* price = owned.NextUpgradePrice();
    // No next price means that the part is at its top level, so there is no needed count to
    // compare with. The bar is simply full, in a colour of its own.
    if (!price) {
        countText->SetText(Texts::Of("GARAGE_UPGRADE_MAX"));
        upgradeBar->SetFill(1);
        upgradeBar->SetColor(maxColor);
        return;
    }
    const int needed = price->parts;
    // Extra copies do not overfill the bar: 12 of 10 gives a fill of 1, while 3 of 10 gives 0.3.
    // With a need of 0, a count of 0 is already enough, so it does not come to a division by zero.
    const bool isEnough = owned.Count >= needed;
    countText->SetText(GetCurrencyString(owned.Count) + "/" + GetCurrencyString(needed));
    // The casts matter, as 3 / 10 in whole numbers would be 0 and leave the bar empty until it is
    // full.
    upgradeBar->SetFill(isEnough ? 1 : static_cast<float>(owned.Count) / static_cast<float>(needed));
    upgradeBar->SetColor(isEnough ? upgradeColor : collectingColor);
}

void UpgradeButtonController::RefreshEquipStatus() const {
    // A free slot has no name to look up, so the test of the part has to stand first. The answer
    // depends on the selected kart and has to be refreshed when that changes.
    equipVisuals->SetActive(
        part && User::Me()->IsPartSelected(KartManager::Instance()->GetSelectedKart()->kartID, part->Name()));
}

void UpgradeButtonController::RefreshIndicator() const {
    // Guards against a free slot in the same way as the equip mark.
    newPartIndicator->SetActive(part && NewItemNotificationController::Instance()->IsNewPart(part->Name()));
}

void UpgradeButtonController::SetSelected(bool isSelected) const {
    selectionVisuals->SetActive(isSelected);
    bobbing->SetEnabled(isSelected);
    // Grows the background by 5% in width and 10% in height, leaving the depth alone.
    bg->transform->SetLocalScale(isSelected ? Vec3{1.05f, 1.1f, 1} : Vec3::one);
    // Marks the part as seen on selecting only, so that clearing the selection of other tiles
    // leaves their new-part marks standing.
    if (isSelected && part)
        NewItemNotificationController::Instance()->KartPartSeen(part->Name());
}

void UpgradeButtonController::OnButtonPressed() {
    // Init's callbacks are optional, and an empty one has to be skipped.
    if (onButtonPress)
        onButtonPress();
}

void UpgradeButtonController::OnEquipPressed() {
    if (onEquipPress)
        onEquipPress();
}

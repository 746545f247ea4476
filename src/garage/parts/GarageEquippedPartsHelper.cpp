/*
 * Shows which parts the current kart carries, one PartSlot for each place, and handles presses on
 * those slots. Changes of kart, equipment or backend data lead to RefreshPartStatus, which reads
 * the parts of currentKart afresh and passes them to the slots by position. A slot's index is
 * therefore also the index into the player's list, and RemovePart and OpenUpgradePopup rely on
 * that. Removal and presses on free slots are passed on as static events for other panels to
 * answer.
 */
#include "garage/parts/GarageEquippedPartsHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/karts/GarageMenuController.h"
#include "garage/parts/UpgradeButtonController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"

void PartSlot::Describe(Description<PartSlot>& d) {
    d.Field("equippedContainer", &PartSlot::equippedContainer, Mark::Required);
    d.Field("freeContainer", &PartSlot::freeContainer, Mark::Required);
    d.Field("upgradeIndicator", &PartSlot::upgradeIndicator, Mark::Required);
    d.Field("icon", &PartSlot::icon, Mark::Required);
    d.Field("rarityBackground", &PartSlot::rarityBackground, Mark::Required);
    d.Field("levelText", &PartSlot::levelText, Mark::Required);
}

void PartSlot::Show(const BackendPart* part) const {
    // A part whose definition is not found is treated like no part at all, and the slot shows as
    // free.
    const Ref<PartDef> definition = part ? part->partDef() : nullptr;
    equippedContainer->SetActive(bool(definition));
    freeContainer->SetActive(!definition);
    // The icon, colour and level keep their old values here, since there is nothing to fill them
    // from.
    if (!definition)
        return;
    icon->SetSprite(definition->Icon);
    rarityBackground->SetColor(UpgradeButtonController::ColorOf(*definition));
    levelText->SetText(fmt::format("{} <color=Yellow>{}", Texts::Of("GARAGE_GARAGE_KARTLEVEL"),
                                   UpgradeButtonController::ShownLevel(*part)));
    upgradeIndicator->SetActive(User::Me()->CanUpgrade(part->Name, false));
}

void GarageEquippedPartsHelper::Describe(Description<GarageEquippedPartsHelper>& d) {
    d.Field("slots", &GarageEquippedPartsHelper::slots);
    d.Method("RemovePart", &GarageEquippedPartsHelper::RemovePart);
    d.Method("OpenUpgradePopup", &GarageEquippedPartsHelper::OpenUpgradePopup);
    d.Method("EmptySlotPress", &GarageEquippedPartsHelper::EmptySlotPress);
}

void GarageEquippedPartsHelper::OnEnable() {
    UpgradeMenuController::OnPartEquipped.Add(this, &GarageEquippedPartsHelper::RefreshPartStatus);
    Backend::OnBackendUpdate.Add(this, &GarageEquippedPartsHelper::RefreshPartStatus);
    GarageMenuController::OnSelectedKartChanged.Add(this, &GarageEquippedPartsHelper::OnKartChanged);
    // Sets currentKart as well as drawing the slots, because a kart selected before this was
    // enabled sends no event.
    OnKartChanged(KartManager::Instance()->GetSelectedKart()->kartID);
}

void GarageEquippedPartsHelper::OnDisable() {
    UpgradeMenuController::OnPartEquipped.Remove(this, &GarageEquippedPartsHelper::RefreshPartStatus);
    Backend::OnBackendUpdate.Remove(this, &GarageEquippedPartsHelper::RefreshPartStatus);
    GarageMenuController::OnSelectedKartChanged.Remove(this, &GarageEquippedPartsHelper::OnKartChanged);
}

void GarageEquippedPartsHelper::OnKartChanged(const std::string& kart) {
    // Stored first, as RefreshPartStatus looks the parts up by it.
    currentKart = kart;
    RefreshPartStatus();
}

void GarageEquippedPartsHelper::RefreshPartStatus() {
    const std::vector<BackendPart> parts = User::Me()->GetSelectedParts(currentKart);
    // Runs over the slots and not the parts, so places left over are cleared: with 2 parts in 3
    // slots, the slot at index 2 gets null.
    for (std::size_t index = 0; index < slots.size(); ++index)
        slots[index]->Show(index < parts.size() ? &parts[index] : nullptr);
}

void GarageEquippedPartsHelper::RemovePart(int index) {
    std::vector<BackendPart> parts = User::Me()->GetSelectedParts(currentKart);
    // An index past the last part belongs to a free slot, which has nothing to remove.
    if (index >= std::ssize(parts))
        return;
    // The name is copied into the predicate because erase_if moves elements while it runs, and a
    // reference into the list could come to name another part.
    std::erase_if(parts, [name = parts[index].Name](const BackendPart& each) { return each.Name == name; });
    User::Me()->SelectPartsForKart(currentKart, parts);
    // Done before the event, so the slots are up to date here whether or not a listener causes
    // another refresh.
    RefreshPartStatus();
    OnPartRemoved.Raise();
}

void GarageEquippedPartsHelper::OpenUpgradePopup(int index) {
    const std::vector<BackendPart> parts = User::Me()->GetSelectedParts(currentKart);
    // The slot's index becomes a name here, as the upgrade menu finds parts by name.
    if (index < std::ssize(parts))
        UpgradeMenuController::Instance()->OnUpgradePartButton(parts[index].Name);
    else
        Log::Error(fmt::format("Part with index {} not found in GarageEquippedPartsHelper", index));
}

void GarageEquippedPartsHelper::EmptySlotPress() {
    OnEmptySlotPressed.Raise();
}

/*
 * Fills one list with buttons for a kart's paints, trails or decals, and equips the one that is
 * clicked. `LoadContent` rebuilds the list for a tab, and a button hands its cosmetic to `Pick`,
 * which has the stage wear it and refreshes the highlights. What is equipped isn't kept here but
 * asked of `KartSelector`. The choices noted on enabling are compared with those on disabling, so
 * that several changes are reported as one.
 */
#include "garage/karts/KartSkinMenuController.h"

#include "backend/data/SharedCars.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "garage/GarageCard.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "startup/assets/AssetDownloadManager.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/tooltips/ToolTipManager.h"

#include <algorithm>

namespace {

KartSelector& Stage() {
    return *GarageController::Instance()->kartSelector;
}

// Paint, trail, decal: `OnDisable` passes them on by these places.
std::array<int, 3> CurrentChoices() {
    return {Stage().GetCurrentSkin(), Stage().GetCurrentTrail(), Stage().GetCurrentDecal()};
}

bool CanBeWorn(const Ref<KartCustomizationDef>& cosmetic) {
    const KartDef& kart = Stage().GetCurrentKart();
    const std::optional<SharedCarSkin> listed = KartManager::Instance()->GetSharedCarSkin(cosmetic->skinID);
    // Either the shared list gives it to everybody, or the player has it for this very kart: a
    // trail owned for one kart may be missing for another.
    const bool isOwned = (listed && listed->AlwaysUnlocked) ||
                         std::ranges::count(User::Me()->GetCarSkins(kart.kartID), cosmetic->skinID) > 0;
    // Only a paint can still be waiting for the download; trails and decals count as present.
    const bool isThere =
        !cosmetic.As<KartSkinDef>() || cosmetic->IncludedInFtue || AssetDownloadManager::IsDownloaded();
    return kart.IsUnLocked() && isOwned && isThere;
}

} // namespace

void KartSkinMenuController::Describe(Description<KartSkinMenuController>& d) {
    d.Field("skinButtonTemplate", &KartSkinMenuController::skinButtonTemplate, Mark::Required);
    d.Field("buttonRoot", &KartSkinMenuController::buttonRoot, Mark::Required);
}

void KartSkinMenuController::OnEnable() {
    NewItemNotificationController::OnMarksChanged.Add(this, &KartSkinMenuController::RefreshMarks);
    // The menu stays enabled from one looks tab to the next, so this covers changes made in all of
    // them.
    initialChoices = CurrentChoices();
}

void KartSkinMenuController::OnDisable() {
    NewItemNotificationController::OnMarksChanged.Remove(this, &KartSkinMenuController::RefreshMarks);
    // Both are gone when the scene ends.
    if (!GarageController::Instance() || !Stage().KartObject())
        return;
    // Raised whichever tab was open, so that decal editing never outlasts the menu.
    OnDecalTabStateChanged.Raise(false);
    const std::string& kartID = Stage().GetCurrentKart().kartID;
    // Only the start and the end are compared, so trying a paint and going back to the first
    // reports nothing. Nor does a kart that is shown without being the selected one.
    if (const std::array choices = CurrentChoices();
        choices != initialChoices && kartID == KartManager::Instance()->GetSelectedKart()->kartID)
        OnKartCustomizationChanged.Raise(kartID, choices[0], choices[1], choices[2]);
}

void KartSkinMenuController::LoadContent(Tab selectedTab) {
    Extensions::DestroyChildren(*buttonRoot);
    skinButtons.clear();
    const auto addAll = [this](const auto& cosmetics) {
        for (const auto& cosmetic : cosmetics)
            AddButton(cosmetic);
    };
    // Paints are the kart's own, while trails and decals come from lists common to the karts.
    if (selectedTab == Tab::PAINT_JOBS)
        addAll(Stage().GetCurrentKart().kartSkins);
    else if (selectedTab == Tab::TRAILS)
        addAll(KartDef::KartTrails());
    else
        addAll(KartDef::KartDecals());
    RefreshEquipped();
    RefreshMarks();
    // Raised for the other tabs too, with false, since going from decals to paints has to end the
    // editing without the menu being disabled.
    OnDecalTabStateChanged.Raise(selectedTab == Tab::DECALS);
}

void KartSkinMenuController::AddButton(const Ref<KartCustomizationDef>& cosmetic) {
    // A copy and not a reference: the vector may move its elements as it grows, while the click
    // handler lives on with the card.
    const SkinButton button = skinButtons.emplace_back(CreateFrom(skinButtonTemplate, buttonRoot), cosmetic);
    button.card->object->name = cosmetic->skinID;
    button.card->Set(
        {cosmetic->icon, Texts::Of(cosmetic->friendlyNameTranslationKey), cosmetic->Rarity(), !CanBeWorn(cosmetic)},
        [this, button] { Pick(button); });
}

void KartSkinMenuController::Pick(const SkinButton& button) {
    // Asked anew at the click, because the card's lock dates from when the list was built, and the
    // kart, the cosmetic or the download may have arrived since.
    if (!CanBeWorn(button.cosmetic)) {
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_LOOKS_CHEST"));
        return;
    }
    NewItemNotificationController::Instance()->PaintJobSeen(button.cosmetic->skinID);
    Stage().Equip(*button.cosmetic);
    // `Equip` has merely stored the decal, so the event passes it on to be put on the kart.
    if (const Ref<KartDecalDef> decal = button.cosmetic.As<KartDecalDef>())
        OnDecalSelected.Raise(*decal);
    RefreshEquipped();
}

void KartSkinMenuController::RefreshMarks() {
    const std::string& kartID = Stage().GetCurrentKart().kartID;
    for (const auto& [card, cosmetic] : skinButtons)
        card->SetNewState(NewItemNotificationController::Instance()->IsNewPaintJob(kartID, cosmetic->skinID));
}

void KartSkinMenuController::RefreshEquipped() const {
    // Goes through all cards, so that the choice before loses its highlight.
    for (const auto& [card, cosmetic] : skinButtons)
        card->SetSelected(Stage().IsEquipped(*cosmetic));
}

#include "garage/panels/GarageTabGroup.h"

#include "engine/documents/Texts.h"
#include "garage/karts/GarageMenuController.h"
#include "garage/parts/GarageEquippedPartsHelper.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/tooltips/ToolTipManager.h"

#include <utility>

void GarageTabGroup::OnEnable() {
    GarageMenuController::OnSelectedKartChanged.Add(this, &GarageTabGroup::OnKartChanged);
    GarageEquippedPartsHelper::OnEmptySlotPressed.Add(this, &GarageTabGroup::ShowParts);
    isKartLocked = false;
    TabGroup::OnEnable();
}

void GarageTabGroup::OnDisable() {
    GarageMenuController::OnSelectedKartChanged.Remove(this, &GarageTabGroup::OnKartChanged);
    GarageEquippedPartsHelper::OnEmptySlotPressed.Remove(this, &GarageTabGroup::ShowParts);
}

void GarageTabGroup::SelectTab(int index) {
    const auto tab = static_cast<Tab>(index);
    if (isKartLocked && tab != Tab::Karts) {
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("BUTTON_CHEST_LOCKED"));
        return;
    }
    TabGroup::SelectTab(index);
    OnTabSelected.Raise(tab);
}

void GarageTabGroup::OnKartChanged(const std::string& kart) {
    isKartLocked = !KartManager::Instance()->GetKartDef(kart)->IsUnLocked();
    if (isKartLocked)
        SelectTab(std::to_underlying(Tab::Karts));
}

void GarageTabGroup::ShowParts() {
    SelectTab(std::to_underlying(Tab::Parts));
}

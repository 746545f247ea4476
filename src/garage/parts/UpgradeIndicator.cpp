/*
 * Switches the dot by asking CheckForUpgrades again whenever new-item marks, equipment or the
 * selected kart change. The check keeps no state and is static, so other code can ask the same
 * question without an indicator.
 */
#include "garage/parts/UpgradeIndicator.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "garage/karts/GarageMenuController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/marks/NewItemNotificationController.h"

namespace {

// One list serves both OnEnable and OnDisable, which keeps adding and removing in step. The event
// for the selected kart carries a string, so it does not fit this type and is handled separately.
constexpr Event<>* indicatorEvents[] = {&NewItemNotificationController::OnMarksChanged,
                                        &UpgradeMenuController::OnPartEquipped};

} // namespace

void UpgradeIndicator::Describe(Description<UpgradeIndicator>& d) {
    d.Field("indicatorRoot", &UpgradeIndicator::indicatorRoot, Mark::Required);
}

bool UpgradeIndicator::CheckForUpgrades() {
    const std::shared_ptr<User> me = User::Me();
    const std::string& kartID = KartManager::Instance()->GetSelectedKart()->kartID;
    // Both limits matter. With 2 parts equipped and 3 held for this kart, the dot shows as long as
    // slotCount is above 2; with only those 2 held, a free slot alone does not light it.
    const std::size_t equipped = me->GetSelectedParts(kartID).size();
    return NewItemNotificationController::Instance()->AnyNewParts() ||
           (equipped < UpgradeMenuController::slotCount && equipped < me->GetParts(kartID).size());
}

void UpgradeIndicator::OnEnable() {
    for (Event<>* event : indicatorEvents)
        event->Add(this, &UpgradeIndicator::Refresh);
    GarageMenuController::OnSelectedKartChanged.Add(this, &UpgradeIndicator::OnKartChanged);
    // Catches up with whatever changed while this was disabled and heard no events.
    Refresh();
}

void UpgradeIndicator::OnDisable() {
    for (Event<>* event : indicatorEvents)
        event->Remove(this, &UpgradeIndicator::Refresh);
    GarageMenuController::OnSelectedKartChanged.Remove(this, &UpgradeIndicator::OnKartChanged);
}

void UpgradeIndicator::Refresh() {
    indicatorRoot->SetActive(CheckForUpgrades());
}

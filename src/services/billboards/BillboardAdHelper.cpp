/*
 * Prepares one board as it is enabled: switches its ad unit by the service setting, turns the
 * board on a mirrored track and, while the service is on, lists the unit for
 * `BillboardAdController` to request. The race finished button runs the same turn again.
 */
#include "services/billboards/BillboardAdHelper.h"

#include "engine/describe/Description.h"
#include "race/ui/UIController.h"
#include "services/billboards/BillboardAdController.h"
#include "services/billboards/BillboardAdUnit.h"

void BillboardAdHelper::Describe(Description<BillboardAdHelper>& d) {
    d.Field("quadMeshAdUnit", &BillboardAdHelper::quadMeshAdUnit, Mark::Required);
    d.Field("ignoreMirroringAdDisabled", &BillboardAdHelper::ignoreMirroringAdDisabled);
}

void BillboardAdHelper::OnEnable() {
    const bool isOn = BillboardAdController::EnableBillboardAds();
    quadMeshAdUnit->SetEnabled(isOn);
    UIController::OnRaceFinishedButton.Add(this, &BillboardAdHelper::OnRaceEnd);
    SetMirrored(BillboardAdController::CheckForMirroredLevel());
    if (isOn)
        BillboardAdController::AddAdUnitIdToList(quadMeshAdUnit->adUnit);
}

void BillboardAdHelper::OnDisable() {
    UIController::OnRaceFinishedButton.Remove(this, &BillboardAdHelper::OnRaceEnd);
}

void BillboardAdHelper::SetMirrored(bool isMirrored) {
    // Both turns pass this same test, so they cancel out as long as the setting and the mirroring
    // haven't changed in between.
    if (isMirrored && (BillboardAdController::EnableBillboardAds() || !ignoreMirroringAdDisabled))
        BillboardAdController::TurnRound(*transform);
}

/// The results are seen through a camera that doesn't mirror.
void BillboardAdHelper::OnRaceEnd() {
    SetMirrored(BillboardAdController::CheckForMirroredLevel());
}

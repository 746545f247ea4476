/*
 * Prepares a board of the second billboard service when it is enabled: hands over the camera,
 * turns the board on a mirrored track and puts the fallback texture on it. With
 * `EnableAltBillboardAds` off, none of this happens. `TurnIfMirrored` runs once on enabling and
 * again at the race finished button, where the second turn undoes the first.
 */
#include "services/billboards/AltBillboardAdController.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "race/ui/UIController.h"
#include "services/billboards/BillboardAdController.h"
#include "services/platform/BillboardService.h"
#include "services/platform/Services.h"

void AltBillboardAdController::Describe(Description<AltBillboardAdController>& d) {
    d.Field("fallBackAdTexture", &AltBillboardAdController::fallBackAdTexture);
    d.Field("GameCamera", &AltBillboardAdController::GameCamera);
}

void AltBillboardAdController::OnFieldsRead() {
    if (!fallBackAdTexture)
        Log::Error("Fallback texture missing");
}

void AltBillboardAdController::OnEnable() {
    if (!Shared::sharedData().AdSettings.EnableAltBillboardAds)
        return;
    UIController::OnRaceFinishedButton.Add(this, &AltBillboardAdController::TurnIfMirrored);
    // An empty field is filled here and kept, so that the service below gets the same camera on
    // later calls.
    if (!GameCamera)
        GameCamera = Camera::Main();
    Services::altBillboards->SetMainCamera(GameCamera);
    TurnIfMirrored();
    if (fallBackAdTexture)
        Get<Renderer>()->Own()->Set("_MainTex", fallBackAdTexture);
}

void AltBillboardAdController::OnDisable() {
    UIController::OnRaceFinishedButton.Remove(this, &AltBillboardAdController::TurnIfMirrored);
}

void AltBillboardAdController::TurnIfMirrored() {
    if (BillboardAdController::CheckForMirroredLevel())
        BillboardAdController::TurnRound(*transform);
}

/*
 * Leads the billboard service through a race by listening to level, race and consent events.
 * Boards put their ad units in the shared `adsInScene` list as they are enabled. Once the level
 * has loaded, the service gets the consent, the start of play, the camera's name and then one
 * request for each listed unit, so a unit has to be listed before that event to be requested by
 * it. The end of a race reports the end of play and empties the list.
 */
#include "services/billboards/BillboardAdController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "net/game/GameHelper.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/ui/UIController.h"
#include "services/ads/AdManager.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/BillboardService.h"
#include "services/platform/Services.h"

#include <algorithm>

namespace {

void TellCamera() {
    if (BillboardAdController::EnableBillboardAds())
        Services::billboards->SetMainCameraName("Main Camera");
}

} // namespace

bool BillboardAdController::EnableBillboardAds() {
    return Shared::sharedData().AdSettings.EnableBillboardAds;
}

bool BillboardAdController::CheckForMirroredLevel() {
    return GameManager::IsTrackMirrored();
}

void BillboardAdController::TurnRound(Transform& board) {
    // Only x changes sign, so a second call restores the board: an x of 2 becomes -2, then 2
    // again.
    const Vec3 scale = board.LocalScale();
    board.SetLocalScale({-scale.x, scale.y, scale.z});
}

void BillboardAdController::AddAdUnitIdToList(const std::string& adId) {
    // Two boards with the same unit lead to one request, since its picture reaches each enabled
    // `BillboardAdUnit` of that name.
    if (std::ranges::find(adsInScene, adId) == adsInScene.end())
        adsInScene.push_back(adId);
}

void BillboardAdController::RequestBillboardAds() {
    if (EnableBillboardAds())
        for (const std::string& adId : adsInScene)
            Services::billboards->RequestAds(adId);
}

void BillboardAdController::OnAwake() {
    LevelManager::OnLevelLoaded.Add(this, &BillboardAdController::OnLevelLoaded);
    GameHelper::OnGameFinished.Add(this, [] { OnRaceEnd(); });
    UIController::OnExitButton.Add(this, [] { OnRaceEnd(); });
    UIController::OnRestartButton.Add(this, [] {
        // Where a race can't be begun again, the button only puts the kart back on the road.
        if (!GameManager::IsRestartLocked())
            OnRaceEnd();
    });
    // The boards are seen again on the way to the podium.
    UIController::OnRaceFinishedButton.Add(this, [] { TellCamera(); });
    AppTrackingManager::OnTrackingAcceptanceConfirmed.Add(this,
                                                          [] { Services::billboards->SetDataProcessingConsent(true); });
    AppTrackingManager::OnTrackingDenialConfirmed.Add(this,
                                                      [] { Services::billboards->SetDataProcessingConsent(false); });
}

void BillboardAdController::OnLevelLoaded() {
    if (!LevelManager::Instance()->IsLevel())
        return adsInScene.clear();
    if (!EnableBillboardAds())
        return;
    InitializeBillboardAds();
    Services::billboards->SendGameplayStart();
    TellCamera();
    RequestBillboardAds();
}

/// Before each race, since the player and their answers may have changed.
void BillboardAdController::InitializeBillboardAds() {
    const bool hasConsent = AdManager::HasConsent();
    Services::billboards->SetDataProcessingConsent(hasConsent);
    if (hasConsent && User::Me())
        Services::billboards->SetUser(std::to_string(User::Me()->Id));
}

void BillboardAdController::OnRaceEnd() {
    // Several events can end the same race. The first one empties the list, so pressing the exit
    // button after the game has finished reports no second end.
    if (!adsInScene.empty())
        Services::billboards->SendGameplayEnd();
    adsInScene.clear();
}

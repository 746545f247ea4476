#include "services/ads/AdManager.h"

#include "engine/documents/Settings.h"
#include "services/consent/AppTrackingManager.h"

namespace {

void StorePersonalizedAds(bool allowed) {
    Settings::Set(AppTrackingManager::personalizedAdsKey, int{allowed});
    Settings::Save();
}

} // namespace

void AdManager::OnAwake() {
    AppTrackingManager::OnTrackingAcceptanceConfirmed.Add(this, [] { StorePersonalizedAds(true); });
    AppTrackingManager::OnTrackingDenialConfirmed.Add(this, [] { StorePersonalizedAds(false); });
}

#include "services/consent/AppTrackingManager.h"

#include "engine/describe/Enums.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"
#include "services/platform/Services.h"
#include "services/platform/TrackingPermission.h"

bool AppTrackingManager::IsAppTrackingAuthorizationRequiredOnSystem() {
    return Services::trackingPermission->Status().has_value();
}

bool AppTrackingManager::IsAppTrackingStatusUndetermined() {
    return Services::trackingPermission->Status() == TrackingStatus::NOT_DETERMINED;
}

bool AppTrackingManager::HasAuthorizedAppTracking() {
    return Services::trackingPermission->Status().value_or(TrackingStatus::AUTHORIZED) == TrackingStatus::AUTHORIZED;
}

bool AppTrackingManager::HasDeniedOrRestrictedAppTracking() {
    return !HasAuthorizedAppTracking() && !IsAppTrackingStatusUndetermined();
}

std::optional<std::string> AppTrackingManager::GetIdentifierForAdvertising() {
    return Services::trackingPermission->Identifier();
}

void AppTrackingManager::OnStart() {
    PersonalizedAdsPopupHelper::OnPersonalizedAdsAccepted.Add(this, &AppTrackingManager::OnPersonalizedAdsAccepted);
    PersonalizedAdsPopupHelper::OnPersonalizedAdsDeclined.Add(this, &AppTrackingManager::OnPersonalizedAdsDeclined);
    Services::trackingPermission->answered.Add(this, &AppTrackingManager::OnAuthorizationRequestDone);
}

void AppTrackingManager::OnPersonalizedAdsAccepted() {
    if (IsAppTrackingStatusUndetermined())
        Services::trackingPermission->Request();
    else
        OnTrackingAcceptanceConfirmed.Raise();
}

void AppTrackingManager::OnAuthorizationRequestDone(TrackingStatus status) {
    Log::Info("Tracking Authorization Status: " + EnumName(status));
    (status == TrackingStatus::AUTHORIZED ? OnTrackingAcceptanceConfirmed : OnTrackingDenialConfirmed).Raise();
    Log::Info("IDFA (Advertising ID): " + GetIdentifierForAdvertising().value_or(""));
}

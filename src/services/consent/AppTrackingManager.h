#pragma once

#include "core/SingletonBehaviour.h"

enum class TrackingStatus;

/// Turns the player's answer about personalised ads, or the system's permission where it asks for one, into one of two
/// events.
class AppTrackingManager : public SingletonBehaviour<AppTrackingManager> {
public:
    /// Where the last answer is stored, as 1 or 0.
    static constexpr std::string_view personalizedAdsKey = "PERSONALIZED_ADS";

    static inline Event<> OnTrackingAcceptanceConfirmed;
    static inline Event<> OnTrackingDenialConfirmed;

    static bool IsAppTrackingAuthorizationRequiredOnSystem();
    static bool IsAppTrackingStatusUndetermined();
    /// Also where the system doesn't ask.
    static bool HasAuthorizedAppTracking();
    static bool HasDeniedOrRestrictedAppTracking();
    static std::optional<std::string> GetIdentifierForAdvertising();

    void OnStart() override;

    /// A system that hasn't asked yet does so now, and has the last word.
    void OnPersonalizedAdsAccepted();
    void OnPersonalizedAdsDeclined() { OnTrackingDenialConfirmed.Raise(); }

private:
    void OnAuthorizationRequestDone(TrackingStatus status);
};

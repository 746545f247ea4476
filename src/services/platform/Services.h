#pragma once

#include <memory>

class AdService;
class AltBillboardService;
class AnalyticsService;
class AppEventsService;
class AssetPackService;
class BillboardService;
class Haptics;
class InstallAttribution;
class InternetProbe;
class LinkService;
class NotificationService;
class RemoteConfigService;
class ReviewService;
class SignInService;
class StoreService;
class TrackingPermission;

/// What the game asks of the world outside it, apart from its own servers. Which version of each service runs is
/// decided here and nowhere else. A routine that waits for one keeps a copy of its pointer.
struct Services {
    static inline std::shared_ptr<AdService> ads;
    static inline std::shared_ptr<AltBillboardService> altBillboards;
    static inline std::shared_ptr<AnalyticsService> analytics;
    static inline std::shared_ptr<AppEventsService> appEvents;
    static inline std::shared_ptr<AssetPackService> assetPacks;
    static inline std::shared_ptr<BillboardService> billboards;
    static inline std::shared_ptr<Haptics> haptics;
    static inline std::shared_ptr<InstallAttribution> installAttribution;
    static inline std::shared_ptr<InternetProbe> internetProbe;
    static inline std::shared_ptr<LinkService> links;
    static inline std::shared_ptr<NotificationService> notifications;
    static inline std::shared_ptr<RemoteConfigService> remoteConfig;
    static inline std::shared_ptr<ReviewService> review;
    static inline std::shared_ptr<SignInService> signIn;
    static inline std::shared_ptr<StoreService> store;
    static inline std::shared_ptr<TrackingPermission> trackingPermission;

    /// Before the managers are created: the versions that need nothing but this machine.
    static void UseLocal();
};

#pragma once

#include <memory>

class AssetPackService;
class Haptics;
class InstallAttribution;
class InternetProbe;
class RemoteConfigService;
class ReviewService;
class SignInService;
class TrackingPermission;

/// What the game asks of the world outside it, apart from its own servers. Which version of each service runs is
/// decided here and nowhere else. A routine that waits for one keeps a copy of its pointer.
struct Services {
    static inline std::shared_ptr<AssetPackService> assetPacks;
    static inline std::shared_ptr<Haptics> haptics;
    static inline std::shared_ptr<InstallAttribution> installAttribution;
    static inline std::shared_ptr<InternetProbe> internetProbe;
    static inline std::shared_ptr<RemoteConfigService> remoteConfig;
    static inline std::shared_ptr<ReviewService> review;
    static inline std::shared_ptr<SignInService> signIn;
    static inline std::shared_ptr<TrackingPermission> trackingPermission;

    /// Before the managers are created: the versions that need nothing but this machine.
    static void UseLocal();
};

#include "services/platform/LocalAssetPack.h"

#include "engine/time/Time.h"

LocalAssetPack::LocalAssetPack(Delivery delivery)
    : delivery(delivery),
      status(delivery.bytes == 0 ? AssetPackState::Status::Completed : AssetPackState::Status::NotInstalled) {}

RoutineOf<AssetPackState> LocalAssetPack::QueryState(std::string pack) {
    const bool hasFailed = status == AssetPackState::Status::Failed;
    co_return AssetPackState{std::move(pack), status, hasFailed ? "NetworkError" : "NoError",
                             std::uint64_t(delivery.bytes)};
}

RoutineOf<bool> LocalAssetPack::Download(std::string, Function<void(const DownloadStatus&)> onProgress) {
    using enum AssetPackState::Status;
    if (status == Completed)
        co_return true;
    status = Downloading;
    const AssetPackState::Status outcome = TakeNextOutcome();
    const double seconds = outcome == Completed ? delivery.seconds : delivery.seconds / 2;
    for (double elapsed = 0; elapsed < seconds; elapsed += Time::RealDelta()) {
        onProgress({delivery.bytes, std::int64_t(double(delivery.bytes) * elapsed / delivery.seconds)});
        co_await NextFrame();
    }
    status = outcome;
    co_return status == Completed;
}

void LocalAssetPack::ClearCache(const std::string&) {
    if (delivery.bytes > 0)
        status = AssetPackState::Status::NotInstalled;
}

AssetPackState::Status LocalAssetPack::TakeNextOutcome() {
    using enum AssetPackState::Status;
    if (delivery.cancellations > 0) {
        --delivery.cancellations;
        return Canceled;
    }
    if (delivery.failures > 0) {
        --delivery.failures;
        return Failed;
    }
    return Completed;
}

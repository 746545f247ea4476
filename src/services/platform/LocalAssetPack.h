#pragma once

#include "services/platform/AssetPackService.h"

/// All content ships with the game, so this pack is there at once. Given a size, it is missing until it has been
/// downloaded, as slowly and unreliably as `Delivery` says.
class LocalAssetPack final : public AssetPackService {
public:
    struct Delivery {
        std::int64_t bytes = 0;
        double seconds = 0;
        /// So many attempts break off half-way: first those that the player cancels, then those that fail.
        int cancellations = 0;
        int failures = 0;
    };

    LocalAssetPack() : LocalAssetPack(Delivery{}) {}
    explicit LocalAssetPack(Delivery delivery);

    RoutineOf<AssetPackState> QueryState(std::string pack) override;
    RoutineOf<bool> Download(std::string label, Function<void(const DownloadStatus&)> onProgress) override;
    void ClearCache(const std::string& key) override;

private:
    AssetPackState::Status TakeNextOutcome();

    Delivery delivery;
    AssetPackState::Status status;
};

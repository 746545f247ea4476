/*
 * Asks the pack service about the on-demand pack anew on each call and picks out the wanted part.
 */
#include "startup/assets/AssetDownloadUtility.h"

#include "services/platform/Services.h"
#include "startup/assets/AssetDownloadManager.h"

RoutineOf<AssetPackState> AssetDownloadUtility::QueryCustomOnDemand() {
    // The local copy keeps the service alive while the routine is suspended.
    const std::shared_ptr<AssetPackService> packs = Services::assetPacks;
    co_return co_await packs->QueryState(std::string(AssetDownloadManager::PACK_NAME));
}

RoutineOf<std::uint64_t> AssetDownloadUtility::GetCustomOnDemandSize() {
    co_return (co_await QueryCustomOnDemand()).totalBytes;
}

RoutineOf<bool> AssetDownloadUtility::IsCustomAssetPackCanceled() {
    co_return (co_await QueryCustomOnDemand()).status == AssetPackState::Status::Canceled;
}

#pragma once

#include "services/platform/AssetPackService.h"

/// Fresh answers about the on-demand pack.
namespace AssetDownloadUtility {

RoutineOf<AssetPackState> QueryCustomOnDemand();
RoutineOf<std::uint64_t> GetCustomOnDemandSize();
RoutineOf<bool> IsCustomAssetPackCanceled();

constexpr double BytesToMegabytes(std::uint64_t bytes) {
    return double(bytes) / 1024 / 1024;
}

} // namespace AssetDownloadUtility

#pragma once

#include "engine/time/Routine.h"

#include <cstdint>
#include <string>

struct AssetPackState {
    enum class Status { NotInstalled, Downloading, Completed, Failed, Canceled };

    std::string name;
    Status status = Status::NotInstalled;
    std::string error = "NoError";
    /// What there is, or was, to download.
    std::uint64_t totalBytes = 0;
};

struct DownloadStatus {
    std::int64_t TotalBytes = 0;
    std::int64_t DownloadedBytes = 0;
    bool IsDone = false;

    /// From 0 to 1; 1 when there is nothing to download.
    float Percent() const {
        return IsDone || TotalBytes == 0 ? 1 : float(double(DownloadedBytes) / double(TotalBytes));
    }
};

/// Brings the content that doesn't come with the game onto the device.
class AssetPackService {
public:
    virtual ~AssetPackService() = default;

    virtual RoutineOf<AssetPackState> QueryState(std::string pack) = 0;
    /// Fetches what is missing of the content with that label, and tells whether all of it is there now. `onProgress`
    /// is called in each frame until then.
    virtual RoutineOf<bool> Download(std::string label, Function<void(const DownloadStatus&)> onProgress) = 0;
    /// Gives up what was downloaded under that key.
    virtual void ClearCache(const std::string& key) = 0;
};

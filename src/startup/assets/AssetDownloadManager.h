#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/DateTime.h"

struct DownloadStatus;

/// Knows whether the content that comes on demand is on the device, and downloads it, trying again when that fails.
/// There is one download at a time, and it goes on whatever becomes of those who wait for it.
class AssetDownloadManager : public SingletonBehaviour<AssetDownloadManager> {
public:
    static constexpr std::string_view PACK_NAME = "CustomOnDemand";
    static constexpr int MAX_RETRY_COUNT = 10;
    /// In every address that lies in the pack, in any letter case.
    static constexpr std::string_view onDemandKey = "ondemand";

    /// "load_check" or "load_started", then "load_finished", "load_cancelled" or "load_failed".
    static inline Event<std::string> PADFunnelStep;
    /// In each frame of a download.
    Event<DownloadStatus> ProgressEvent;
    /// After each attempt, with whether it succeeded.
    Event<bool> CompletionEvent;

    static void Describe(Description<AssetDownloadManager>& d);
    void OnAwake() override;

    static bool IsDownloaded() { return Instance() && Instance()->isDownloaded; }
    static bool IsAssetSystemInitialized() { return Instance() && Instance()->isAssetSystemInitialized; }
    /// From 0 to 1.
    float PercentageComplete() const { return percentageComplete; }
    int RetryCount() const { return currentRetryCount; }

    /// Renews the retries. With a download it ends when that has ended, in whichever way.
    Routine InitializeAssetSystem(bool downloadOnDemandAssets);
    Routine InitialDownloadCheck();
    /// Waits for the download that is running, or else for a new one.
    Routine DownloadOnDemand();
    /// A new player chooses a driver while the download runs.
    void FTUEContinueButton();
    void ClearCache();
    /// The seconds that the successful attempt took, or that the latest one has taken so far.
    double DownloadTimer() const;

    std::string onDemandAssetPackLabelToDownload{onDemandKey};

private:
    enum class Outcome { Succeeded, Failed, Canceled };

    Routine DownloadDependencies();
    RoutineOf<Outcome> Attempt();
    void OnProgress(const DownloadStatus& status);

    bool isDownloaded = false;
    bool isAssetSystemInitialized = false;
    float percentageComplete = 0;
    int currentRetryCount = 0;
    RoutineHandle download;
    std::optional<DateTime> downloadStartedTime, downloadFinishedTime;
};

#include "startup/assets/AssetDownloadManager.h"

#include "engine/describe/Description.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "services/platform/Services.h"
#include "startup/assets/AssetDownloadUtility.h"
#include "startup/assets/AssetManager.h"
#include "ui/popups/PopupManager.h"

namespace {

/// Content that comes with the game, loaded to see that loading works.
constexpr const char* LEGS_SWEATPANTS_TEXTURE_PATH =
    "Assets/Textures/Character/CharacterTextures/ModularParts/InstallTime/Legs/LegsSweatpantsTexture";

} // namespace

void AssetDownloadManager::Describe(Description<AssetDownloadManager>& d) {
    d.Field("onDemandAssetPackLabelToDownload", &AssetDownloadManager::onDemandAssetPackLabelToDownload);
}

void AssetDownloadManager::OnAwake() {
    // A run that begins in a race never passes the start-up scene.
    Start(InitialDownloadCheck());
}

Routine AssetDownloadManager::InitializeAssetSystem(bool downloadOnDemandAssets) {
    currentRetryCount = 0;
    if (AssetManager::Exists(LEGS_SWEATPANTS_TEXTURE_PATH, ".png"))
        co_await AssetManager::LoadByAddressAsync<Texture>(LEGS_SWEATPANTS_TEXTURE_PATH, ".png");
    isAssetSystemInitialized = true;
    if (downloadOnDemandAssets)
        co_await DownloadOnDemand();
}

Routine AssetDownloadManager::InitialDownloadCheck() {
    const AssetPackState state = co_await AssetDownloadUtility::QueryCustomOnDemand();
    isDownloaded = state.status == AssetPackState::Status::Completed;
    Log::Info(fmt::format("Asset pack with name: {} is downloaded: {}", PACK_NAME, isDownloaded ? "True" : "False"));
    Log::Info(fmt::format("pack {} status is {} and error {}", state.name, EnumName(state.status), state.error));
}

Routine AssetDownloadManager::DownloadOnDemand() {
    if (!download.Running())
        download = Start(DownloadDependencies());
    while (download.Running())
        co_await NextFrame();
}

void AssetDownloadManager::FTUEContinueButton() {
    PopupManager::Instance()->OpenPopup("CharacterSelectionPopup");
    Start(DownloadOnDemand());
}

Routine AssetDownloadManager::DownloadDependencies() {
    Outcome outcome = co_await Attempt();
    while (outcome == Outcome::Failed && currentRetryCount < MAX_RETRY_COUNT) {
        ++currentRetryCount;
        Log::Warning(
            fmt::format("Downloading asset pack failed. Retry count: {}/{}", currentRetryCount, MAX_RETRY_COUNT));
        outcome = co_await Attempt();
    }

    if (outcome == Outcome::Canceled) {
        PADFunnelStep.Raise("load_cancelled");
        Log::Info("Asset pack download was canceled.");
        PopupManager::Instance()->ClosePopup(true);
        PopupManager::Instance()->OpenPopup("DownloadingAssetsPopup");
    } else if (outcome == Outcome::Failed) {
        Log::Warning(fmt::format("Downloading asset pack failed after {} tries!", currentRetryCount));
        PADFunnelStep.Raise("load_failed");
    }
}

RoutineOf<AssetDownloadManager::Outcome> AssetDownloadManager::Attempt() {
    Log::Info("Starting OnDemand download");
    co_await InitialDownloadCheck();
    if (!downloadFinishedTime)
        downloadStartedTime = Time::UtcNow();
    PADFunnelStep.Raise(isDownloaded ? "load_check" : "load_started");

    const std::shared_ptr<AssetPackService> packs = Services::assetPacks;
    const bool succeeded = co_await packs->Download(onDemandAssetPackLabelToDownload,
                                                    [this](const DownloadStatus& status) { OnProgress(status); });
    const bool wasCanceled = co_await AssetDownloadUtility::IsCustomAssetPackCanceled();
    // Those who hear of the success ask at once whether the pack is there.
    if (succeeded) {
        percentageComplete = 1;
        co_await InitialDownloadCheck();
    }
    CompletionEvent.Raise(succeeded);
    if (succeeded) {
        downloadFinishedTime = downloadFinishedTime.value_or(Time::UtcNow());
        PADFunnelStep.Raise("load_finished");
    }
    if (wasCanceled)
        co_return Outcome::Canceled;
    co_return succeeded ? Outcome::Succeeded : Outcome::Failed;
}

void AssetDownloadManager::OnProgress(const DownloadStatus& status) {
    Log::Info(fmt::format("Asset downloading status: downloaded bytes {}, total size {}", status.DownloadedBytes,
                          status.TotalBytes));
    percentageComplete = status.Percent();
    ProgressEvent.Raise(status);
}

void AssetDownloadManager::ClearCache() {
    Log::Info("Clearing the cache of on-demand content");
    Services::assetPacks->ClearCache(std::string(onDemandKey));
}

double AssetDownloadManager::DownloadTimer() const {
    const DateTime end = downloadFinishedTime.value_or(Time::UtcNow());
    const double seconds = (end - downloadStartedTime.value_or(end)).TotalSeconds();
    Log::Info(fmt::format("Download Time: {}", seconds));
    return seconds;
}

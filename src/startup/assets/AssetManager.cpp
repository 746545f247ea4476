/*
 * Loads assets and keeps them in one map, keyed by address, until they are released. LoadByAddress
 * asks IsWithinReach before it calls Load, which finds or creates the entry; ReleaseAsset and
 * ReleaseAll drop entries, so the next request loads afresh.
 */
#include "startup/assets/AssetManager.h"

#include "engine/assets/Content.h"
#include "engine/documents/Unicode.h"
#include "engine/time/Time.h"
#include "services/platform/AssetPackService.h"
#include "services/platform/Services.h"
#include "startup/assets/AssetDownloadManager.h"

bool AssetManager::Exists(std::string_view address, std::string_view append) {
    return Content::Exists(fmt::format("{}{}", address, append));
}

bool AssetManager::IsWithinReach(std::string_view address) {
    // Lowering the address first lets "OnDemand/x" match the key as well. The appended part isn't
    // looked at.
    if (AssetDownloadManager::IsDownloaded() || !Texts::Lower(address).contains(AssetDownloadManager::onDemandKey))
        return true;
    Log::Error(fmt::format("Asset pack not downloaded! Did not load texture with address: {}", address));
    return false;
}

Ref<Linked> AssetManager::Load(const Assets::Kind& kind, std::string_view address, std::string_view append) {
    // Finds or inserts in one step. Only the first request uses `append`: after "car" with "_red",
    // asking for "car" with "_blue" returns the red one.
    const auto [entry, isNew] = Instance()->assetMap.try_emplace(std::string(address));
    Handle& handle = entry->second;
    Log::Info(fmt::format("{} key for label: {}", isNew ? "new" : "existing", address));
    if (isNew) {
        handle.path = fmt::format("{}{}", address, append);
        handle.asset = Assets::Load(kind, handle.path);
    } else if (handle.asset && !kind.fits(*handle.asset)) {
        // The mismatch is only logged; the entry stays as it was.
        Log::Error(fmt::format("{} was loaded as another kind of asset", handle.path));
    }
    return handle.asset;
}

void AssetManager::ReleaseAsset(std::string_view address) {
    auto& assetMap = Instance()->assetMap;
    if (const auto entry = assetMap.find(address); entry != assetMap.end()) {
        Assets::Release(entry->second.path);
        assetMap.erase(entry);
    }
}

void AssetManager::ReleaseAll() {
    // The map is emptied before the first release, so the loop walks a copy that nothing else can
    // change.
    for (const auto& [address, handle] : std::exchange(Instance()->assetMap, {}))
        Assets::Release(handle.path);
}

Routine AssetManager::CacheDependenciesRoutine() {
    constexpr const char* preloadLabel = "preload";
    const double begin = Time::RealNow();
    Log::Info("Starting dependency caching...");
    const std::shared_ptr<AssetPackService> packs = Services::assetPacks;
    const bool succeeded = co_await packs->Download(preloadLabel, [](const DownloadStatus&) {});
    // Set after a failure too, so whoever waits for IsInitialized isn't held up for good.
    isInitialized = true;
    if (!succeeded)
        Log::Error("Something went wrong with caching dependencies!");
    Log::Info(fmt::format("Dependencies cached. Caching took {} seconds.", Time::RealNow() - begin));
}

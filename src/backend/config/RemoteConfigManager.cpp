/*
 * Registers built-in ad delays with the remote configuration service, starts one fetch on
 * awakening, and answers reads by key straight from the service. No value is cached here, so a
 * getter called before the fetch has ended works with what the service holds at that moment.
 * Numbers pass through `PositiveOr` and texts through `TextOr`, which fall back silently, while
 * `GetValue` and `GetArray` log a missing key.
 */
#include "backend/config/RemoteConfigManager.h"

#include "engine/base/Strings.h"
#include "services/platform/RemoteConfigService.h"
#include "services/platform/Services.h"

namespace {

constexpr TimeSpan cacheExpiry{TimeSpan::ticksPerDay / 2};

/// The seconds between two ads.
struct AdDelay {
    const char* key;
    // Serves twice: as the default given to the service, and as the fallback when the value can't
    // be used.
    int usual;
    // Holds for remote values too: an interstitial delay set to 120 is raised to 300.
    int least;
};

constexpr AdDelay interstitialDelay{"interstitialDelayTime", 600, 300};
constexpr AdDelay rewardedInterstitialDelay{"rewardedInterstitialDelayTime", 360, 180};

} // namespace

void RemoteConfigManager::OnAwake() {
    Services::remoteConfig->SetDefaults(
        {{interstitialDelay.key, std::to_string(interstitialDelay.usual)},
         {rewardedInterstitialDelay.key, std::to_string(rewardedInterstitialDelay.usual)}});
    Log::Info("Remote configuration: the defaults are set");
    Start(FetchDataAsync());
}

Routine RemoteConfigManager::FetchDataAsync() {
    using enum RemoteConfigService::FetchInfo::Status;
    // The routine's own pointer keeps the service alive while it is suspended in the fetch.
    const std::shared_ptr<RemoteConfigService> service = Services::remoteConfig;
    const RemoteConfigService::FetchInfo fetch = co_await service->Fetch(cacheExpiry);
    switch (fetch.status) {
    case Success:
        // Reached on success only; the other outcomes just log and leave the service as it is.
        service->Activate();
        Log::Info("Remote configuration: loaded and ready, fetched at " + fetch.time.Iso());
        break;
    case Throttled:
        Log::Warning("Remote configuration: fetches are throttled until " + fetch.time.Iso());
        break;
    case Error:
        Log::Warning("Remote configuration: the fetch failed");
        break;
    case Pending:
        Log::Info("Remote configuration: the fetch is still pending");
        break;
    }
}

std::string RemoteConfigManager::GetValue(std::string_view key) const {
    const std::optional<std::string> value = Services::remoteConfig->Value(key);
    if (!value)
        Log::Error(fmt::format("Remote configuration: there is no \"{}\"", key));
    return value.value_or("");
}

std::optional<Json> RemoteConfigManager::GetArray(std::string_view key) const {
    const std::string text = GetValue(key);
    // Text that is missing, unreadable or not a list ends the same way, as no value.
    const std::optional<Json> list = text.empty() ? std::nullopt : Json::Parse(text);
    return list && list->IsList() ? list : std::nullopt;
}

int RemoteConfigManager::GetInterstitialDelaySeconds() const {
    return std::max(PositiveOr(interstitialDelay.key, interstitialDelay.usual), interstitialDelay.least);
}

int RemoteConfigManager::GetRewardedInterstitialDelaySeconds() const {
    return std::max(PositiveOr(rewardedInterstitialDelay.key, rewardedInterstitialDelay.usual),
                    rewardedInterstitialDelay.least);
}

int RemoteConfigManager::PositiveOr(std::string_view key, int fallback) {
    // Unreadable text becomes 0 and so gives the fallback. The range is checked before the cast
    // because converting a double that doesn't fit an int is undefined: "2.9" gives 2, "0.5" and
    // "1e10" give the fallback.
    const double number = ParseNumber<double>(TextOr(key, "")).value_or(0);
    return number >= 1 && number <= std::numeric_limits<int>::max() ? int(number) : fallback;
}

/// Operators who set no value want the built-in one: that is no error.
std::string RemoteConfigManager::TextOr(std::string_view key, std::string fallback) {
    const std::string text = Services::remoteConfig->Value(key).value_or("");
    return text.empty() ? fallback : text;
}

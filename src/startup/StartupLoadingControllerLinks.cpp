#include "startup/StartupLoadingController.h"

#include "backend/client/Backend.h"
#include "engine/documents/Settings.h"
#include "kart/data/KartManager.h"
#include "services/platform/Services.h"
#include "startup/DeeplinkRewardPopupHelper.h"
#include "startup/Startup.h"
#include "ui/popups/PopupManager.h"

// How the player has come to the game: by a link, which may bring a gift, or by a campaign.

namespace {

void LogLinkValues(const InstallAttribution::Values& values) {
    for (const auto& [key, value] : values)
        Log::Info(fmt::format("{}: {}", key, value));
}

void WearGiftedSkin(const std::string& skinId) {
    Settings::Set("KART_KART", skinId);
    Settings::Save();
    // Races build the kart from its record.
    KartManager& karts = *KartManager::Instance();
    karts.SelectKart(karts.SelectedKartIndex());
}

} // namespace

void StartupLoadingController::ReadDeepLinks() {
    if (const auto values = Services::installAttribution->TakeDirectDeepLink())
        HandleDirectDeepLinkSuccess(*values);
    if (const auto values = Services::installAttribution->TakeDeferredDeepLink())
        HandleDeferredDeepLinkSuccess(*values);
}

void StartupLoadingController::HandleDirectDeepLinkSuccess(const InstallAttribution::Values& values) {
    Log::Info("Deep link data from direct deep link");
    LogLinkValues(values);
}

void StartupLoadingController::HandleDeferredDeepLinkSuccess(const InstallAttribution::Values& values) {
    Log::Info("Fetcing deep link data from deferred deep link: " + expectedDeeplinkKey);
    LogLinkValues(values);
    if (const auto found = values.find(expectedDeeplinkKey); found != values.end()) {
        Log::Info(fmt::format("Key '{}' found with value: {}", found->first, found->second));
        deeplinkValue = found->second;
    }
}

bool StartupLoadingController::ShowDeeplinkReward() {
    if (deeplinkValue.empty() || !DeeplinkRewardPopupHelper::IsOnOffer(deeplinkValue))
        return false;
    PopupManager::Instance()
        ->OpenPopup("DeeplinkRewardPopup", {}, [self = Ref(this)](bool) { self->ClaimDeeplinkReward(); })
        ->Get<DeeplinkRewardPopupHelper>()
        ->ShowDeeplinkReward(deeplinkValue);
    return true;
}

void StartupLoadingController::ClaimDeeplinkReward() {
    HandleDownloadingAssetsPopup();
    OnInstallDeepLinkRewardClaimed.Raise(expectedDeeplinkKey, deeplinkValue);
    const auto wear = [skinId = deeplinkValue](HttpRequest& request) {
        if (request.IsSuccess())
            WearGiftedSkin(skinId);
    };
    Backend::Instance()->ClaimOnetimeChest(std::string(DeeplinkRewardPopupHelper::chestName), "deeplink", wear);
}

void StartupLoadingController::ReportConversion() {
    std::optional<InstallAttribution::Values> data = Services::installAttribution->TakeConversionData();
    if (!data)
        return;
    OnCrossPromotionInstall.Raise({.clickTime = (*data)["click_time"],
                                   .installTime = (*data)["install_time"],
                                   .mediaSource = (*data)["media_source"],
                                   .campaign = (*data)["campaign"],
                                   .httpReferrer = (*data)["http_referrer"],
                                   .isFirstSession = Startup::IsFirstSession() ? "True" : "False"});
}

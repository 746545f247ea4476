#include "services/ads/AdShopButton.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/transport/NetUtils.h"
#include "progression/career/FtueCupController.h"
#include "services/ads/AdManager.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

namespace {

constexpr const char* videoChestName = "shopVideoChest";
constexpr const char* adToken = "shopVideoChestToken";

bool IsOffered() {
    return FtueCupController::Instance()->IsFtueCupFinished() && !MenuStateController::Instance()->preventNav &&
           !CustomRaceHelper::IsCustomRace && User::Me()->GetBalanceDef(adToken);
}

} // namespace

void AdShopButton::Describe(Description<AdShopButton>& d) {
    d.Field("toggleRoot", &AdShopButton::toggleRoot, Mark::Required);
    d.Field("adIcon", &AdShopButton::adIcon, Mark::Required);
    d.Field("freeChestText", &AdShopButton::freeChestText, Mark::Required);
    d.Field("adLoadingText", &AdShopButton::adLoadingText, Mark::Required);
    d.Field("timerText", &AdShopButton::timerText, Mark::Required);
    d.Field("tokenCounterText", &AdShopButton::tokenCounterText, Mark::Required);
    d.Field("chestIcon", &AdShopButton::chestIcon, Mark::Required);
    d.Field("lockMaterial", &AdShopButton::lockMaterial, Mark::Required);
    d.Method("OnFreeChestButton", &AdShopButton::OnFreeChestButton);
}

void AdShopButton::OnEnable() {
    toggleRoot->SetActive(IsOffered());
    Get<LayoutItem>()->SetIgnored(!IsOffered());
}

AdShopButton::Offer AdShopButton::CurrentOffer() {
    const BackendBalance& tokens = *User::Me()->GetBalanceDef(adToken);
    if (tokens.Amount <= 0)
        return Offer::Empty;
    if (tokens.Amount >= tokens.MaxAmount || AdManager::IsEligibleToRemoveAllAds())
        return Offer::WithoutAd;
    return AdManager::Instance()->IsRewardedAdAvailable() ? Offer::AfterAd : Offer::Loading;
}

void AdShopButton::OnLateFrame() {
    if (!toggleRoot->ActiveSelf())
        return;
    const BackendBalance& tokens = *User::Me()->GetBalanceDef(adToken);
    const Offer offer = CurrentOffer();
    const bool isFree = offer == Offer::AfterAd || offer == Offer::WithoutAd;
    chestIcon->SetMaterial(isFree ? nullptr : lockMaterial);
    freeChestText->object->SetActive(isFree);
    adLoadingText->object->SetActive(offer == Offer::Loading);
    adIcon->SetActive(offer == Offer::AfterAd || offer == Offer::Loading);
    timerText->object->SetActive(offer == Offer::Empty);
    if (offer == Offer::Empty) {
        const double seconds = (tokens.GetNextTime() - Time::UtcNow()).TotalSeconds();
        timerText->SetText(NetUtils::HumanTime(static_cast<float>(std::max(seconds, 0.0)), false));
    }
    tokenCounterText->SetText(fmt::format("{}/{}", tokens.Amount, tokens.MaxAmount));
}

void AdShopButton::OnFreeChestButton() {
    AdManager& ads = *AdManager::Instance();
    const Offer offer = CurrentOffer();
    if (offer == Offer::Empty || ads.VideoRequestActive())
        return;
    if (offer == Offer::WithoutAd)
        return ads.GetVideoChest(videoChestName);
    if (offer == Offer::Loading)
        return InChildren<MenuLink>()->ActivateLink();
    RewardedAdController::RewardedVideoPlacementIfAny = "shop_free_chest_button";
    const auto onEnd = [](bool isEarned) {
        if (isEarned)
            AdManager::Instance()->GetVideoChest(videoChestName);
    };
    ads.ShowRewardedAd(onEnd, videoChestName);
}

#include "services/ads/VideoChest.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "services/ads/AdManager.h"

#include <algorithm>
#include <memory>

const BackendBalance* VideoChest::TokensFor(const std::string& chestName) {
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    return chest ? User::Me()->GetBalanceDef(chest->VideoCurrency) : nullptr;
}

VideoChest::Offer VideoChest::CurrentOffer(const std::string& chestName) {
    const BackendBalance* tokens = TokensFor(chestName);
    if (!tokens || tokens->Amount <= 0)
        return Offer::Empty;
    if (AdManager::VideoRequestActive())
        return Offer::Loading;
    if (tokens->Amount >= tokens->MaxAmount || AdManager::IsEligibleToRemoveAllAds())
        return Offer::WithoutAd;
    return AdManager::Instance()->IsRewardedAdAvailable() ? Offer::AfterAd : Offer::Loading;
}

std::string VideoChest::CountDown(const std::string& chestName) {
    const BackendBalance* tokens = TokensFor(chestName);
    if (!tokens)
        return {};
    const double seconds = std::max((tokens->GetNextTime() - Time::UtcNow()).TotalSeconds(), 0.0);
    // Once for each record, however many chests wait for it, and whether or not there is a server.
    static std::weak_ptr<User> outdated;
    if (seconds == 0 && outdated.lock() != User::Me()) {
        outdated = User::Me();
        Backend::Instance()->RefreshUser();
    }
    return NetUtils::HumanTime(static_cast<float>(seconds), false);
}

void VideoChest::Open(const std::string& chestName, const std::string& placement) {
    AdManager& ads = *AdManager::Instance();
    const Offer offer = CurrentOffer(chestName);
    if (offer == Offer::Empty || offer == Offer::Loading)
        return;
    if (const BackendBalance* tokens = TokensFor(chestName); tokens->Amount >= tokens->MaxAmount)
        return ads.GetVideoChest(chestName);
    RewardedAdController::RewardedVideoPlacementIfAny = placement;
    const auto onEnd = [chestName](bool isEarned) {
        if (isEarned)
            AdManager::Instance()->GetVideoChest(chestName);
    };
    ads.ShowRewardedAd(onEnd, chestName);
}

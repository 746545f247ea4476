#include "backend/FindBy.h"
#include "backend/data/Currency.h"
#include "localserver/economy/ChestSlots.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/Wallet.h"
#include "localserver/routes/Routes.h"

#include <algorithm>

// What a player gets for watching an advertisement. That it was watched, the server can't know: it takes the client's
// word, and a token for each.

namespace {

constexpr char adSource[] = "video";

bool IsOpenedByVideo(const SharedData& data, const std::string& chestName) {
    return chestName == data.Settings.VideoRewardChest ||
           std::ranges::any_of(data.PurchasableItems, [&](const SharedPurchasableItem& item) {
               return item.Name == chestName && item.prices.size() == 1 && item.prices[0].currency == "video";
           });
}

void OpenVideoChest(Call& call, const std::string& chestName, const std::string& /*kart*/) {
    const SharedChestType* chest = FindBy(call.data.ChestTypes, &SharedChestType::Name, chestName);
    Require(chest && IsOpenedByVideo(call.data, chestName), "No video opens this chest");
    Wallet::Charge(call.Me(), chest->VideoCurrency, 1);
    Loot::Grant(call, call.Me(), chestName, adSource);
}

void HalveChestTime(Call& call, int chestId) {
    Wallet::Charge(call.Me(), Currency::chestTickets, 1);
    ChestSlots::Halve(call, call.Me(), chestId);
}

/// Halves its time as often as that takes, each for a token.
void OpenChestByVideos(Call& call, int chestId) {
    do
        HalveChestTime(call, chestId);
    while (std::ranges::count(call.Me().Chests, chestId, &BackendChest::Id) > 0);
}

/// A chest that is ready, or coins when no slot is free for it.
void RewardBreak(Call& call, const std::string& /*kart*/) {
    Wallet::Charge(call.Me(), "rewardedInterstitialToken", 1);
    if (std::ssize(call.Me().Chests) < ChestSlots::count)
        ChestSlots::Add(call.Me(), call.data.Settings.FallbackChest).State = ChestState::OPENING;
    else
        Loot::Grant(call, call.Me(), "rewardedInterstitialRewardChest", adSource);
}

void ClaimSponsorQuest(Call& call, const std::string& /*kart*/) {
    const SharedQuestReward& reward = call.data.Quests.SponsorQuestReward;
    Wallet::Charge(call.Me(), "sponsorChestToken", 1);
    Loot::Grant(call, call.Me(),
                {.max = int(reward.max), .min = int(reward.min), .type = reward.type, .typeInfo = reward.typeInfo},
                adSource);
}

} // namespace

void AddAdRoutes(RouteTable& routes) {
    routes.Get("/economy/chest/video/{chest}/{kart}", OpenVideoChest);
    routes.Get("/economy/chest/early/video/{chest}", OpenChestByVideos);
    routes.Get("/economy/chest/halve/video/{chest}", HalveChestTime);
    routes.Get("/economy/chest/interstitial/{kart}", RewardBreak);
    routes.Get("/user/quest/claim/sponsor/{kart}", ClaimSponsorQuest);
}

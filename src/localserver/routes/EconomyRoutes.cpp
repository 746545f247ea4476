#include "localserver/economy/ChestSlots.h"
#include "localserver/economy/OnetimeChests.h"
#include "localserver/economy/Workshop.h"
#include "localserver/routes/Routes.h"

#include <algorithm>

namespace {

void StartChest(Call& call, int chestId) {
    ChestSlots::Start(call, call.Me(), chestId);
}

void QueueChest(Call& call, int chestId) {
    ChestSlots::Queue(call, call.Me(), chestId);
}

void OpenChest(Call& call, int chestId) {
    ChestSlots::Open(call, call.Me(), chestId);
}

void OpenChestEarly(Call& call, int chestId) {
    ChestSlots::OpenEarly(call, call.Me(), chestId);
}

/// Every part fits every kart, so the selected one doesn't matter.
void ClaimOnetimeChest(Call& call, const std::string& chest, const std::string& /*kart*/, const std::string& source) {
    OnetimeChests::Claim(call, call.Me(), chest, source);
}

void ClaimFirstCupChest(Call& call, int number) {
    OnetimeChests::ClaimFromFirstCup(call, call.Me(), number);
}

void ClaimNextFirstCupChest(Call& call) {
    OnetimeChests::ClaimNextFromFirstCup(call, call.Me());
}

void UpgradePart(Call& call, const std::string& part) {
    Workshop::UpgradePart(call.data, call.Me(), part);
}

void LevelUpKart(Call& call, const std::string& kart) {
    Workshop::LevelUpKart(call.data, call.Me(), kart);
}

void BuyBlueprint(Call& call, const std::string& kart) {
    Workshop::BuyBlueprint(call.data, call.Me(), kart);
}

/// A medal stays won. Levels that were played without a connection come in any order.
void SaveCareerLevel(Call& call, int cup, int level, int medals) {
    const std::vector<int>& cupSizes = call.world.balance.CupSizes;
    Require(cup >= 0 && cup < std::ssize(cupSizes) && level >= 0 && level < cupSizes[cup], "There is no such level");
    Require(std::in_range<uint8_t>(medals), "There are no such medals");
    std::vector<CareerReward>& career = call.Me().Career;
    const auto known = std::ranges::find_if(
        career, [&](const CareerReward& each) { return each.CupId == cup && each.TrackId == level; });
    if (known == career.end())
        career.push_back({cup, level, medals});
    else
        known->RewardBits |= medals;
}

} // namespace

void AddEconomyRoutes(RouteTable& routes) {
    routes.Get("/economy/chest/start/{chest}", StartChest);
    routes.Get("/economy/chest/queue/{chest}", QueueChest);
    routes.Get("/economy/chest/open/{chest}", OpenChest);
    routes.Get("/economy/chest/early/{chest}", OpenChestEarly);
    routes.Get("/economy/chest/onetime/{chest}/{kart}/{source}", ClaimOnetimeChest);
    routes.Get("/economy/chest/ftue/{number}", ClaimFirstCupChest);
    routes.Get("/economy/chest/ftue/next", ClaimNextFirstCupChest);
    routes.Get("/economy/upgrade/part/{part}", UpgradePart);
    // No token stands for that advertisement, so it saves nothing.
    routes.Get("/economy/upgrade/part/video/{part}", UpgradePart);
    routes.Get("/economy/kart/levelup/{kart}", LevelUpKart);
    routes.Get("/economy/purchase/blueprint/{kart}", BuyBlueprint);
    routes.Get("/economy/career/{cup}/{level}/{medals}", SaveCareerLevel);
}

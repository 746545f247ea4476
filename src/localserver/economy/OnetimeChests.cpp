#include "localserver/economy/OnetimeChests.h"

#include "backend/FindBy.h"
#include "localserver/economy/ChestSlots.h"
#include "localserver/economy/Loot.h"
#include "localserver/store/Transaction.h"

#include <bit>

namespace {

constexpr char roadSource[] = "trophyroad";
constexpr char firstCupSource[] = "ftue";
constexpr char firstCupPrefix[] = "ftueLeagueChest";
constexpr unsigned mainMedal = 0b001, allMedals = 0b111;

bool HasComeFarEnough(const Account& player, const OnetimeClaim& claim) {
    std::vector<int> open = claim.Levels;
    int medals = 0;
    for (const CareerReward& level : player.Career) {
        if (level.CupId != claim.Cup)
            continue;
        medals += std::popcount(level.RewardBits & allMedals);
        if (level.RewardBits & mainMedal)
            std::erase(open, level.TrackId);
    }
    return open.empty() && medals >= claim.Medals;
}

bool IsFastEnough(const Account& player, const OnetimeClaim& claim) {
    const BackendHighscore* best = player.GetHighscore(claim.Track);
    return claim.Track.empty() || (best && best->Score < claim.Seconds);
}

bool HasEarned(const Transaction& transaction, const Account& player, const std::string& chestName,
               const std::string& source) {
    if (source == roadSource) {
        const SharedLeagueReward* step = FindBy(transaction.data.LeagueRewards, &SharedLeagueReward::ItemID, chestName);
        return step && player.SkillRating >= step->TrophyCount;
    }
    const OnetimeClaim* claim = FindBy(transaction.world.balance.Claims, &OnetimeClaim::Chest, chestName);
    return claim && claim->Source == source && HasComeFarEnough(player, *claim) && IsFastEnough(player, *claim);
}

void MarkAsClaimed(const Transaction& transaction, Account& player, const std::string& chestName,
                   const std::string& source) {
    Require(std::ranges::count(player.ClaimedChests, chestName) == 0, "The chest has been claimed",
            Refusal::Status::Conflict);
    Require(HasEarned(transaction, player, chestName, source), "The chest hasn't been earned");
    player.ClaimedChests.push_back(chestName);
}

/// Counted, not added: trophies from elsewhere must not end the cup before its last level.
void GiveFirstCupTrophies(const Transaction& transaction, Account& player) {
    const auto isFromCup = [](const std::string& name) { return name.starts_with(firstCupPrefix); };
    const int passed = int(std::ranges::count_if(player.ClaimedChests, isFromCup));
    player.SkillRating = std::max(player.SkillRating, passed * transaction.data.Settings.TrophiesPerFtueRace);
}

} // namespace

void OnetimeChests::Claim(Transaction& transaction, Account& player, const std::string& chestName,
                          const std::string& source) {
    Require(source != firstCupSource, "The first cup's chests go into a slot");
    MarkAsClaimed(transaction, player, chestName, source);
    Loot::Grant(transaction, player, chestName, source);
}

void OnetimeChests::ClaimFromFirstCup(Transaction& transaction, Account& player, int number) {
    const std::string chestName = firstCupPrefix + std::to_string(number);
    MarkAsClaimed(transaction, player, chestName, firstCupSource);
    ChestSlots::Add(player, chestName);
    GiveFirstCupTrophies(transaction, player);
}

void OnetimeChests::ClaimNextFromFirstCup(Transaction& transaction, Account& player) {
    int number = 1;
    while (std::ranges::count(player.ClaimedChests, firstCupPrefix + std::to_string(number)) > 0)
        ++number;
    ClaimFromFirstCup(transaction, player, number);
}

void OnetimeChests::SkipFirstCup(Transaction& transaction, Account& player) {
    for (const OnetimeClaim& claim : transaction.world.balance.Claims) {
        if (claim.Source != firstCupSource)
            continue;
        for (const int level : claim.Levels)
            player.Career.push_back({claim.Cup, level, int(mainMedal)});
        MarkAsClaimed(transaction, player, claim.Chest, firstCupSource);
        Loot::Grant(transaction, player, claim.Chest, firstCupSource);
    }
    GiveFirstCupTrophies(transaction, player);
    // Nobody has opened a chest, so there are no cards to show.
    player.Rewards.clear();
}

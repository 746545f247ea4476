#include "localserver/progress/SeasonPass.h"

#include "backend/FindBy.h"
#include "backend/data/Currency.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/economy/Wallet.h"
#include "localserver/progress/LoginRewards.h"
#include "localserver/store/Transaction.h"

namespace {

constexpr char passSource[] = "zestpass", bonusChest[] = "zestPassBonus";

SharedZestPassSeason RunningPass(const Transaction& transaction, int season) {
    const int current = SeasonCalendar::Current(transaction).number;
    Require(season == current, "This season is not running");
    return transaction.world.PassOf(season);
}

int& ClaimsOf(Account& player, int tier) {
    std::vector<int>& claims = player.hidden.passClaims;
    claims.resize(std::max<size_t>(claims.size(), tier + 1));
    return claims[tier];
}

const std::string& ChestOn(const SharedZestPassReward& tier, SeasonPass::Side side) {
    return side == SeasonPass::Side::Free ? tier.FreeRewardChest : tier.PremiumRewardChest;
}

/// Nothing when the bonus can't be reached in this pass.
int TokensForBonus(const SharedZestPassSeason& pass) {
    return pass.Rewards.empty() ? 0 : pass.MaxTokens - pass.Rewards.back().TokensRequired;
}

} // namespace

int SeasonPass::AddTokens(Account& player, int amount) {
    if (!player.ZestPassActive) {
        amount = std::min(amount, player.Balance(Currency::passAllowance));
        Wallet::Charge(player, Currency::passAllowance, amount);
    }
    Wallet::Credit(player, Currency::passTokens, amount);
    return amount;
}

void SeasonPass::Claim(Transaction& transaction, Account& player, int season, int tier, Side side) {
    const SharedZestPassSeason pass = RunningPass(transaction, season);
    Require(tier >= 0 && tier < std::ssize(pass.Rewards), "There is no such tier", Refusal::Status::NotFound);
    Require(player.Balance(Currency::passTokens) >= pass.Rewards[tier].TokensRequired, "The tier hasn't been reached");
    Require(side == Side::Free || player.ZestPassActive, "Only the season pass opens this chest");
    int& claims = ClaimsOf(player, tier);
    Require((claims & std::to_underlying(side)) == 0, "The chest has been claimed", Refusal::Status::Conflict);
    claims |= std::to_underlying(side);
    Loot::Grant(transaction, player, ChestOn(pass.Rewards[tier], side), passSource);
}

void SeasonPass::ClaimBonus(Transaction& transaction, Account& player, int season) {
    const SharedZestPassSeason pass = RunningPass(transaction, season);
    const int price = TokensForBonus(pass);
    Require(price > 0 && player.Balance(Currency::passTokens) >= pass.MaxTokens, "The bonus hasn't been reached");
    Wallet::Charge(player, Currency::passTokens, price);
    Loot::Grant(transaction, player, bonusChest, passSource);
}

Json SeasonPass::ClaimStatus(const Account& player) {
    Json status = Json::Object();
    for (int tier = 0; const int claims : player.hidden.passClaims) {
        if (claims != 0)
            status.Set(std::to_string(tier), claims);
        ++tier;
    }
    return status;
}

void SeasonPass::Buy(const Transaction& transaction, Account& player, int tiers) {
    // A second payment then waits for the next season.
    Require(!player.ZestPassActive, "This season's pass is bought already", Refusal::Status::Conflict);
    player.ZestPassActive = true;
    const SharedZestPassSeason pass = RunningPass(transaction, SeasonCalendar::Current(transaction).number);
    const auto tokensOf = [&](int tier) { return tier < 0 ? 0 : pass.Rewards[tier].TokensRequired; };
    int& tokens = player.Balance(Currency::passTokens);
    const int last = static_cast<int>(pass.Rewards.size()) - 1;
    int tier = last;
    while (tier >= 0 && tokensOf(tier) > tokens)
        --tier;
    tokens += tokensOf(std::min(tier + tiers, last)) - tokensOf(tier);
}

void SeasonPass::PayOut(const Transaction& transaction, Account& player) {
    const SharedZestPassSeason pass = transaction.world.PassOf(player.hidden.season);
    int& tokens = player.Balance(Currency::passTokens);
    std::vector<std::string>& owed = player.hidden.passChestsOwed;
    for (int tier = 0; tier < std::ssize(pass.Rewards) && pass.Rewards[tier].TokensRequired <= tokens; ++tier)
        for (const Side side : {Side::Free, Side::Premium})
            if ((side == Side::Free || player.ZestPassActive) &&
                (ClaimsOf(player, tier) & std::to_underlying(side)) == 0) {
                ClaimsOf(player, tier) |= std::to_underlying(side);
                owed.push_back(ChestOn(pass.Rewards[tier], side));
            }
    if (const int price = TokensForBonus(pass); price > 0)
        for (; tokens >= pass.MaxTokens; tokens -= price)
            owed.push_back(bonusChest);
    if (!owed.empty())
        LoginRewards::Add(player, LoginRewards::seasonPass);
}

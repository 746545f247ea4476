#include "localserver/league/RaceRewards.h"

#include "backend/data/Currency.h"
#include "localserver/economy/ChestSlots.h"
#include "localserver/economy/Loot.h"
#include "localserver/league/LeagueEvents.h"
#include "localserver/league/Leagues.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/store/Transaction.h"

#include <algorithm>
#include <cmath>

namespace {

/// 0 for the winner and 1 for the last, however many raced.
float ShareOfField(const RaceOutcome& outcome) {
    return static_cast<float>(outcome.place) / static_cast<float>(std::max(outcome.racerCount - 1, 1));
}

/// The league's amount for the place; a little more for each stronger person in the race, less for a weaker one.
int TrophiesFor(const SharedLeagueRank& rules, int own, const RaceOutcome& outcome) {
    const float lastRow = static_cast<float>(rules.DeltaRanks.size()) - 1;
    float amount = static_cast<float>(rules.DeltaRanks.at(std::lround(ShareOfField(outcome) * lastRow)));
    if (outcome.hasFinished && rules.EloRange > 0)
        for (const int rival : outcome.rivalTrophies)
            amount += rules.EloPerPlayer * std::clamp(static_cast<float>(rival - own) / rules.EloRange, -1.0f, 1.0f);
    return std::max(static_cast<int>(std::lround(amount)), -own);
}

/// Bots get stronger after a good place and weaker after a bad one. Against strong ones fewer places count as good, so
/// that driving well also ends in more wins. A race that was left says nothing about the driver, and must not buy
/// easier bots.
float NextBotDifficulty(const Account& player, const RaceOutcome& outcome) {
    constexpr float step = 0.3f, goodAgainstWeakest = 0.5f, goodAgainstStrongest = 0.3f;
    if (!outcome.hasFinished)
        return player.BotDifficulty;
    const float good = std::lerp(goodAgainstWeakest, goodAgainstStrongest, player.BotDifficulty);
    return std::clamp(player.BotDifficulty + step * (good - ShareOfField(outcome)), 0.0f, 1.0f);
}

void AddPassTokens(const SharedData& data, Account& player, int place, const std::string& event) {
    const std::vector<int>& byPlace = data.ZestPassData.TokensPerPlacement;
    if (!data.ZestPassData.ZestPassEnabled || byPlace.empty())
        return;
    const auto* change = data.Events.TryGetEventCurrencyMultiplier(event, Currency::passAllowance);
    const int multiplier = change && change->ChangeMultiplier > 0 ? change->ChangeMultiplier : 1;
    SeasonPass::AddTokens(player, byPlace[std::min<size_t>(place, byPlace.size() - 1)] * multiplier);
}

/// A few times a day.
void AddEventCoins(Transaction& transaction, Account& player) {
    int& left = player.Balance("leagueEventToken");
    if (left > 0) {
        --left;
        Loot::Grant(transaction, player, "eventExtraCoins", "leagueevent");
    }
}

} // namespace

RaceReward RewardLeagueRace(Transaction& transaction, Account& player, const RaceOutcome& outcome) {
    const int trophies = TrophiesFor(LeagueOf(transaction.data, player.SkillRating).Rank, player.SkillRating, outcome);
    player.SkillRating += trophies;
    player.BotDifficulty = NextBotDifficulty(player, outcome);
    if (!outcome.hasFinished)
        return {trophies};
    const std::string event = LeagueEvents::At(transaction.now);
    AddPassTokens(transaction.data, player, outcome.place, event);
    if (event == LeagueEvents::extraCoins)
        AddEventCoins(transaction, player);
    return {trophies, ChestSlots::AddStars(transaction, player, outcome.place)};
}

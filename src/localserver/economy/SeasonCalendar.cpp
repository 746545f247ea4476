#include "localserver/economy/SeasonCalendar.h"

#include "backend/data/Currency.h"
#include "localserver/clans/ClanSeasons.h"
#include "localserver/economy/Loot.h"
#include "localserver/progress/QuestBook.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/store/Transaction.h"

namespace {

/// The day on which it is first asked for. A clock that is behind, or was ahead then, shows an earlier one: that holds
/// until the later day comes, unless a whole season has passed by then.
DateTime FirstSeasonStart(Database& database, TimeSpan length, DateTime today) {
    const Database::Row row = database.Run("SELECT firstSeasonStart, laterSeasonStart FROM server");
    const std::optional<DateTime> stored = DateTime::Parse(row.at(0)), later = DateTime::Parse(row.at(1));
    // A machine that has lost the time says 1970, and gets it back soon.
    if (today < DateTime::FromCalendar({2026}))
        return stored.value_or(today);
    const auto keep = [&](DateTime first, const std::string& laterFirst) {
        database.Run("UPDATE server SET firstSeasonStart = ?, laterSeasonStart = ?", {first.Iso(), laterFirst});
        return first;
    };
    if (!stored)
        return keep(today, "");
    if (today < *stored)
        return keep(today, later.value_or(*stored).Iso());
    if (later && (today >= *later || today - *stored >= length))
        return keep(today >= *later ? *later : *stored, "");
    return *stored;
}

/// A season that the game data doesn't list goes by the last one before it. Empty below the lowest reward.
std::string SeasonChestFor(const Seasons& seasons, int number, int trophies) {
    const SeasonDefinition* rules = nullptr;
    for (const SeasonDefinition& each : seasons.SeasonData)
        if (each.Season <= number && (!rules || each.Season > rules->Season))
            rules = &each;
    if (!rules)
        return {};
    SeasonReward best{.MinimunSkillRating = -1};
    for (const SeasonReward& reward : rules->Rewards)
        if (reward.MinimunSkillRating <= trophies && reward.MinimunSkillRating > best.MinimunSkillRating)
            best = reward;
    return best.RewardChest;
}

/// Pays all that the running season has brought and the player hasn't claimed.
void PayOut(const Transaction& transaction, Account& player) {
    HiddenRecord& hidden = player.hidden;
    QuestBook::PayWeek(transaction.data, player);
    SeasonPass::PayOut(transaction, player);
    const std::string chest = SeasonChestFor(transaction.data.Seasons, hidden.season, player.SkillRating);
    if (!chest.empty() && std::exchange(hidden.seasonChest, chest) != chest)
        hidden.seasonChestsOwed.push_back(chest);
}

/// Puts another season in the running one's place, which can come back by the same way.
void Enter(Account& player, LeftSeason next, DateTime lastSeen) {
    HiddenRecord& hidden = player.hidden;
    hidden.left.season = {.number = hidden.season,
                          .seenUntil = lastSeen,
                          .trophies = -next.trophies,
                          .passTokens = -next.passTokens,
                          .passes = -next.passes,
                          .passClaims = std::move(hidden.passClaims),
                          .lastReset = hidden.lastReset,
                          .chest = std::move(hidden.seasonChest)};
    hidden.season = next.number;
    hidden.passClaims = std::move(next.passClaims);
    hidden.lastReset = next.lastReset;
    hidden.seasonChest = std::move(next.chest);

    player.SkillRating = std::max(player.SkillRating + next.trophies, 0);
    int& tokens = player.Balance(Currency::passTokens);
    tokens = std::max(tokens + next.passTokens, 0);
    const int passes = int(player.ZestPassActive) + hidden.passesAhead + next.passes;
    player.ZestPassActive = passes > 0;
    hidden.passesAhead = std::max(passes - 1, 0);
}

LeftSeason Following(const Transaction& transaction, Account& player, int number) {
    const int kept = std::min(player.SkillRating, transaction.data.Rank.SeasonResetRank);
    return {.number = number,
            .trophies = kept - player.SkillRating,
            .passTokens = -player.Balance(Currency::passTokens),
            .passes = -int(player.ZestPassActive),
            .lastReset = SeasonReset{number, player.SkillRating, kept}};
}

/// Whether the clock has come back to the season that it last left.
bool IsBack(const Transaction& transaction, const HiddenRecord& hidden) {
    return hidden.left.season && hidden.left.season->number <= SeasonCalendar::Current(transaction).number &&
           hidden.left.season->seenUntil <= transaction.now;
}

/// The chest of an end that came too early waits for the right one, unless the player has had it.
void TakeBackChest(Account& player) {
    HiddenRecord& hidden = player.hidden;
    if (hidden.seasonChest.empty() || (player.PendingSeasonChest.empty() && hidden.seasonChestsOwed.empty()))
        return;
    hidden.seasonChest.clear();
    if (hidden.seasonChestsOwed.empty())
        player.PendingSeasonChest.clear();
    else
        hidden.seasonChestsOwed.pop_back();
}

} // namespace

ServerSeason SeasonCalendar::At(Database& database, int days, DateTime now) {
    const int64_t length = days * TimeSpan::ticksPerDay;
    const DateTime began = FirstSeasonStart(database, {length}, now.Date());
    const int64_t past = length > 0 ? std::max<int64_t>((now - began).ticks / length, 0) : 0;
    return {int(past) + 1, began + TimeSpan{past * length}};
}

const ServerSeason& SeasonCalendar::Current(const Transaction& transaction) {
    return transaction.world.CurrentSeason();
}

void SeasonCalendar::Update(const Transaction& transaction, Account& player, DateTime lastSeen) {
    HiddenRecord& hidden = player.hidden;
    const int current = Current(transaction).number;
    ClanSeasons::CloseBefore(transaction, current);
    if (hidden.season == 0)
        hidden.season = current;
    if (current < hidden.season && IsBack(transaction, hidden)) {
        Enter(player, *hidden.left.season, lastSeen);
        TakeBackChest(player);
    }
    // Who was first seen while the clock was ahead isn't held up by that.
    const auto wasAhead = [&] {
        return hidden.seasonLastSeen != 0 && hidden.seasonLastSeen < current && current < hidden.season;
    };
    while (hidden.season < current || wasAhead()) {
        PayOut(transaction, player);
        // A clock that was behind comes back to a season that has begun already.
        const bool isKnown = IsBack(transaction, hidden) && hidden.season < hidden.left.season->number;
        Enter(player, isKnown ? *hidden.left.season : Following(transaction, player, current), lastSeen);
    }
    hidden.seasonLastSeen = current;

    // The record has room for one.
    if (player.PendingSeasonChest.empty() && !hidden.seasonChestsOwed.empty()) {
        player.PendingSeasonChest = hidden.seasonChestsOwed.front();
        hidden.seasonChestsOwed.erase(hidden.seasonChestsOwed.begin());
    }
}

void SeasonCalendar::ClaimChest(Transaction& transaction, Account& player) {
    Require(!player.PendingSeasonChest.empty(), "No season's chest is waiting");
    Loot::Grant(transaction, player, std::exchange(player.PendingSeasonChest, {}), "season");
}

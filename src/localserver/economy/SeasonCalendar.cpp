#include "localserver/economy/SeasonCalendar.h"

#include "localserver/clans/ClanSeasons.h"
#include "localserver/economy/Loot.h"
#include "localserver/progress/QuestBook.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/store/Transaction.h"

namespace {

/// The day on which it is first asked for. If the clock was ahead then, the seasons begin once it is right.
DateTime FirstSeasonStart(Database& database, DateTime today) {
    const std::optional<DateTime> stored = DateTime::Parse(database.Run("SELECT firstSeasonStart FROM server").at(0));
    // A machine that has lost the time says 1970, and gets it back soon.
    const bool isTimeLost = today < DateTime::FromCalendar({2026});
    if ((stored && *stored <= today) || isTimeLost)
        return stored.value_or(today);
    database.Run("UPDATE server SET firstSeasonStart = ?", {today.Iso()});
    return today;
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

void EndSeason(const Transaction& transaction, Account& player, int following) {
    const SharedData& data = transaction.data;
    HiddenRecord& hidden = player.hidden;
    QuestBook::CloseWeek(data, player);
    hidden.passWeek.reset();
    SeasonPass::End(transaction, player);
    if (const std::string chest = SeasonChestFor(data.Seasons, hidden.season, player.SkillRating); !chest.empty())
        hidden.seasonChestsOwed.push_back(chest);
    const int kept = std::min(player.SkillRating, data.Rank.SeasonResetRank);
    hidden.lastReset = SeasonReset{following, player.SkillRating, kept};
    player.SkillRating = kept;
}

} // namespace

ServerSeason SeasonCalendar::At(Database& database, int days, DateTime now) {
    const DateTime began = FirstSeasonStart(database, now.Date());
    const int64_t length = days * TimeSpan::ticksPerDay;
    const int64_t past = length > 0 ? std::max<int64_t>((now - began).ticks / length, 0) : 0;
    return {int(past) + 1, began + TimeSpan{past * length}};
}

const ServerSeason& SeasonCalendar::Current(const Transaction& transaction) {
    return transaction.world.CurrentSeason();
}

void SeasonCalendar::Update(const Transaction& transaction, Account& player) {
    HiddenRecord& hidden = player.hidden;
    const int current = Current(transaction).number;
    ClanSeasons::CloseBefore(transaction, current);
    if (hidden.season == 0)
        hidden.season = current;
    // A clock that falls back and is put right again ends nothing twice. One that was ahead holds up no later season.
    const bool wasAhead = hidden.seasonLastSeen != 0 && hidden.seasonLastSeen < current && current < hidden.season;
    if (hidden.season < current || wasAhead) {
        EndSeason(transaction, player, current);
        hidden.season = current;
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

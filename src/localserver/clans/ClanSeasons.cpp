#include "localserver/clans/ClanSeasons.h"

#include "localserver/clans/ClanRecords.h"
#include "localserver/clans/ClanRewards.h"
#include "localserver/clans/Roster.h"
#include "localserver/store/Transaction.h"

#include <algorithm>

namespace {

/// As the team's screen shows it: a score must pass a step's trophies, and below the lowest step there is its chest.
std::string ChestFor(const std::vector<SeasonTeamReward>& steps, int score) {
    const SeasonTeamReward* best = steps.empty() ? nullptr : &steps.front();
    for (const SeasonTeamReward& step : steps)
        if (step.MinimumTrophies < score && step.MinimumTrophies > best->MinimumTrophies)
            best = &step;
    return best ? best->RewardChest : "";
}

void Close(const Transaction& transaction, int clan, int season) {
    std::vector<Teammate> members = Roster::MembersIn(transaction, season, clan);
    std::vector<int> trophies;
    for (const Teammate& member : members)
        trophies.push_back(member.trophies);
    // After a clock that was ahead the season went on, and its real end counts. After one that was behind it has ended
    // already, and nobody is in it any more.
    std::erase_if(members, [&](const Teammate& member) { return member.lastSeason != season; });
    if (members.empty())
        return;
    const Database::Row score =
        transaction.database.Run("INSERT INTO clanSeasons (clan, season, score) VALUES (?, ?, ?) "
                                 "ON CONFLICT DO UPDATE SET score = max(score, excluded.score) RETURNING score",
                                 {clan, season, ClanRecords::StandingOf(transaction.data.Clans, trophies).score});
    const std::string chest = ChestFor(transaction.data.Seasons.SeasonTeamRewards, std::stoi(score.at(0)));
    for (const Teammate& member : members)
        if (!chest.empty())
            ClanRewards::Owe(transaction, member.player, ClanRewards::season, season, chest);
}

} // namespace

void ClanSeasons::CloseBefore(const Transaction& transaction, int current) {
    const int running = std::stoi(transaction.database.Run("SELECT clanSeason FROM server").at(0));
    if (running == current)
        return;
    // Back, too: a clock that was ahead must not hold up the seasons until then.
    transaction.database.Run("UPDATE server SET clanSeason = ?", {current});
    // Nobody has played in the seasons between, or they would have been closed.
    if (running > 0 && running < current)
        for (const Database::Row& row : transaction.database.Rows("SELECT id FROM clans"))
            Close(transaction, std::stoi(row[0]), running);
}

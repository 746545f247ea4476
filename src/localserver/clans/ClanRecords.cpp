#include "localserver/clans/ClanRecords.h"

#include "localserver/clans/ClanQuests.h"
#include "localserver/clans/ClanRewards.h"
#include "localserver/store/Transaction.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

/// Room for all members in one message: a whole public record has kart and driver in it.
Json RecordOf(const Teammate& member) {
    return Json::Object({{"Id", member.player},
                         {"UserId", member.player},
                         {"ClanId", member.clan},
                         {"Level", member.level},
                         {"Joined", member.joined.Iso()},
                         {"PublicUser", Json::Object({{"Id", member.player},
                                                      {"Username", member.name},
                                                      {"SkillRating", member.trophies},
                                                      {"LastLogin", member.lastLogin},
                                                      {"ZestPassActive", member.hasPass}})}});
}

} // namespace

ClanRecords::Standing ClanRecords::StandingOf(const SharedClans& rules, std::vector<int> trophies) {
    std::ranges::sort(trophies, std::greater());
    double score = 0;
    for (size_t index = 0; index < trophies.size() && !rules.ScoreScalars.empty(); ++index) {
        const size_t group = index / size_t(std::max(rules.ScoreInterval, 1));
        score += trophies[index] * double(rules.ScoreScalars[std::min(group, rules.ScoreScalars.size() - 1)]);
    }
    const int64_t sum = std::accumulate(trophies.begin(), trophies.end(), int64_t{0});
    return {int(std::lround(score)), int(sum / std::max<int64_t>(std::ssize(trophies), 1))};
}

Json ClanRecords::Of(const Transaction& transaction, int clan) {
    const Database::Row row = transaction.database.Run(
        "SELECT name, type, minRank, location, badge, emblem, description, created FROM clans WHERE id = ?", {clan});
    Require(!row.empty(), "There is no such team", Refusal::Status::NotFound);

    const std::vector<Teammate> members = Roster::MembersOf(transaction, clan);
    Json records = Json::List();
    std::vector<int> trophies;
    for (const Teammate& member : members) {
        records.Append(RecordOf(member));
        trophies.push_back(member.trophies);
    }
    const Standing standing = StandingOf(transaction.data.Clans, trophies);
    return Json::Object({{"Id", clan},
                         {"Name", row[0]},
                         {"ClanType", std::stoi(row[1])},
                         {"QuestData", ClanQuests::StateOf(transaction, clan)},
                         {"MinRank", std::stoi(row[2])},
                         {"Location", row[3]},
                         {"Badge", row[4]},
                         {"Emblem", Json::ParseOrThrow(row[5])},
                         {"Description", row[6]},
                         {"Score", standing.score},
                         {"AvgRank", standing.average},
                         {"Created", DateTime{std::stoll(row[7])}.Iso()},
                         {"Members", records}});
}

void ClanRecords::AddTo(Transaction& transaction, int player, Json& record) {
    const int clan = Roster::ClanOf(transaction.database, player);
    // The team's list of members is read from the tables.
    if (clan != 0)
        transaction.SaveAccounts();
    record.Set("Clan", clan != 0 ? Of(transaction, clan) : Json());
    Json invites = Json::List();
    for (const Database::Row& row :
         transaction.database.Rows("SELECT clan, message FROM clanInvites WHERE player = ? ORDER BY rowid", {player}))
        invites.Append(Json::Object({{"Clan", Of(transaction, std::stoi(row[0]))}, {"Message", row[1]}}));
    record.Set("ClanInvites", invites);
    record.Set("PendingTeamDailyReward", ClanRewards::Pending(transaction, player, ClanRewards::daily));
    record.Set("PendingTeamWeeklyReward", ClanRewards::Pending(transaction, player, ClanRewards::weekly));
    record.Set("PendingTeamSeasonChest", ClanRewards::Pending(transaction, player, ClanRewards::season));
}

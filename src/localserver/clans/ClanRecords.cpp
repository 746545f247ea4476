#include "localserver/clans/ClanRecords.h"

#include "localserver/clans/ClanQuests.h"
#include "localserver/clans/ClanRewards.h"
#include "localserver/store/Transaction.h"

#include <algorithm>
#include <cmath>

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

int ClanRecords::ScoreOf(const SharedClans& rules, std::vector<Teammate> members) {
    std::ranges::sort(members, std::greater(), &Teammate::trophies);
    double score = 0;
    for (size_t index = 0; index < members.size() && !rules.ScoreScalars.empty(); ++index) {
        const size_t group = index / size_t(std::max(rules.ScoreInterval, 1));
        score += members[index].trophies * double(rules.ScoreScalars[std::min(group, rules.ScoreScalars.size() - 1)]);
    }
    return int(std::lround(score));
}

Json ClanRecords::Of(const Transaction& transaction, int clan) {
    const Database::Row row = transaction.database.Run(
        "SELECT name, type, minRank, location, badge, emblem, description, created FROM clans WHERE id = ?", {clan});
    Require(!row.empty(), "There is no such team", Refusal::Status::NotFound);

    const std::vector<Teammate> members = Roster::MembersOf(transaction, clan);
    Json records = Json::List();
    int64_t trophies = 0;
    for (const Teammate& member : members) {
        records.Append(RecordOf(member));
        trophies += member.trophies;
    }
    return Json::Object({{"Id", clan},
                         {"Name", row[0]},
                         {"ClanType", std::stoi(row[1])},
                         {"QuestData", ClanQuests::StateOf(transaction, clan, int(members.size()))},
                         {"MinRank", std::stoi(row[2])},
                         {"Location", row[3]},
                         {"Badge", row[4]},
                         {"Emblem", Json::ParseOrThrow(row[5])},
                         {"Description", row[6]},
                         {"Score", ScoreOf(transaction.data.Clans, members)},
                         {"AvgRank", trophies / std::max<int64_t>(std::ssize(members), 1)},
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

#include "localserver/clans/Roster.h"

#include "localserver/economy/SeasonCalendar.h"
#include "localserver/store/Transaction.h"

namespace {

/// The record of who was last seen in an earlier season still has the trophies of then. The two values are the season
/// before the current one, and the most that its end leaves a player.
constexpr const char* trophiesNow = "iif(season BETWEEN 1 AND ?, min(trophies, ?), trophies)";

std::vector<Teammate> Select(const Transaction& transaction, int season, const char* column, int value) {
    const std::string statement =
        std::string("SELECT player, clan, level, joined, name, ") + trophiesNow +
        ", lastLogin, hasPass, season FROM clanMembers JOIN cards ON cards.id = player WHERE " + column +
        " = ? ORDER BY joined, player";
    std::vector<Teammate> members;
    for (const Database::Row& row :
         transaction.database.Rows(statement.c_str(), {season - 1, transaction.data.Rank.SeasonResetRank, value}))
        members.push_back({.player = std::stoi(row[0]),
                           .clan = std::stoi(row[1]),
                           .level = std::stoi(row[2]),
                           .joined = {std::stoll(row[3])},
                           .name = row[4],
                           .trophies = std::stoi(row[5]),
                           .lastLogin = row[6],
                           .hasPass = row[7] == "1",
                           .lastSeason = std::stoi(row[8])});
    return members;
}

} // namespace

int Roster::ClanOf(Database& database, int player) {
    const Database::Row row = database.Run("SELECT clan FROM clanMembers WHERE player = ?", {player});
    return row.empty() ? 0 : std::stoi(row[0]);
}

std::optional<Teammate> Roster::Find(const Transaction& transaction, int player) {
    std::vector<Teammate> found = Select(transaction, SeasonCalendar::Current(transaction).number, "player", player);
    return found.empty() ? std::nullopt : std::optional(std::move(found.front()));
}

std::set<int> Roster::PlayersOf(Database& database, int clan) {
    std::set<int> players;
    for (const Database::Row& row : database.Rows("SELECT player FROM clanMembers WHERE clan = ?", {clan}))
        players.insert(std::stoi(row[0]));
    return players;
}

std::vector<Teammate> Roster::MembersOf(const Transaction& transaction, int clan) {
    return MembersIn(transaction, SeasonCalendar::Current(transaction).number, clan);
}

std::vector<Teammate> Roster::MembersIn(const Transaction& transaction, int season, int clan) {
    return Select(transaction, season, "clan", clan);
}

std::map<int, std::vector<int>> Roster::TrophiesOfUnlisted(const Transaction& transaction) {
    const int season = SeasonCalendar::Current(transaction).number;
    const std::string statement =
        std::string("SELECT clan, ") + trophiesNow +
        " FROM clanMembers JOIN cards ON cards.id = player "
        "WHERE clan IN (SELECT id FROM clans EXCEPT SELECT clan FROM clanListing WHERE season = ?)";
    std::map<int, std::vector<int>> trophies;
    for (const Database::Row& row :
         transaction.database.Rows(statement.c_str(), {season - 1, transaction.data.Rank.SeasonResetRank, season}))
        trophies[std::stoi(row[0])].push_back(std::stoi(row[1]));
    return trophies;
}

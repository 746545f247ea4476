#pragma once

#include "engine/time/DateTime.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

class Database;
class Transaction;

/// A member of a team, with what the others see of them.
struct Teammate {
    int player = 0;
    int clan = 0;
    /// Their role, as the game data numbers them.
    int level = 0;
    DateTime joined;
    std::string name;
    int trophies = 0;
    std::string lastLogin;
    bool hasPass = false;
    /// In which they were last seen.
    int lastSeason = 0;
};

/// Who is in which team: nobody is in two.
namespace Roster {

/// 0 for a player without a team.
int ClanOf(Database& database, int player);
std::optional<Teammate> Find(const Transaction& transaction, int player);
std::set<int> PlayersOf(Database& database, int clan);
/// The same players, in the order in which they came.
std::vector<Teammate> MembersOf(const Transaction& transaction, int clan);
/// The same, with their trophies in that season.
std::vector<Teammate> MembersIn(const Transaction& transaction, int season, int clan);
/// Those of each member, for every team that the search doesn't list for now.
std::map<int, std::vector<int>> TrophiesOfUnlisted(const Transaction& transaction);

} // namespace Roster

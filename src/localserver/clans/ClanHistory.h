#pragma once

#include "engine/time/DateTime.h"

#include <climits>
#include <string>
#include <vector>

class Database;

/// What was said in a team, for those who weren't there.
namespace ClanHistory {

struct Entry {
    std::string text;
    DateTime sent;
    DateTime expires{INT64_MAX};
};

/// Of each team the latest are kept.
constexpr int mostEntries = 100;

void Keep(Database& database, int clan, const std::vector<Entry>& entries);
std::vector<std::string> Since(Database& database, int clan, DateTime since, DateTime now);

} // namespace ClanHistory

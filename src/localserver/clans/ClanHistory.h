#pragma once

#include "engine/time/DateTime.h"

#include <string>
#include <vector>

class Database;

/// What was said in a team, for those who weren't there.
namespace ClanHistory {

/// Of each team the latest are kept.
constexpr int mostMessages = 100;

/// Until it expires, if it does.
void Keep(Database& database, int clan, const std::string& text, DateTime now, DateTime expires = {INT64_MAX});
std::vector<std::string> Since(Database& database, int clan, DateTime since, DateTime now);

} // namespace ClanHistory

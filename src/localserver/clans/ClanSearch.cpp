#include "localserver/clans/ClanSearch.h"

#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/store/Transaction.h"
#include "social/clans/ClanRequests.h"

#include <algorithm>

namespace {

constexpr int largestPage = 50;

/// Brings the table up to date. Adding up every team at each search would hold up the races on this thread.
void ListChangedClans(const Transaction& transaction) {
    for (const auto& [clan, trophies] : Roster::TrophiesOfUnlisted(transaction)) {
        const std::string name = transaction.database.Run("SELECT name FROM clans WHERE id = ?", {clan}).at(0);
        const ClanRecords::Standing standing = ClanRecords::StandingOf(transaction.data.Clans, trophies);
        transaction.database.Run("INSERT OR REPLACE INTO clanListing VALUES (?, ?, ?, ?, ?, ?)",
                                 {clan, SeasonCalendar::Current(transaction).number, Texts::Lower(name),
                                  std::ssize(trophies), standing.score, standing.average});
    }
}

/// The game puts a wildcard at both ends. The database would ignore the case of Latin letters only.
std::string Wanted(std::string name) {
    std::erase(name, '%');
    return Texts::Lower(name);
}

/// As the database reads them. None stands for all.
template<class T>
std::string ListOf(const std::optional<std::vector<T>>& values) {
    return values && !values->empty() ? Write(*values).Text() : "";
}

std::string OrderOf(const ClanSearchRequest& filter) {
    const char* column = "score";
    if (filter.Sort == ClanSearchSortType::NAME)
        column = "clanListing.name";
    if (filter.Sort == ClanSearchSortType::ID)
        column = "clan";
    if (filter.Sort == ClanSearchSortType::AVG_RANK)
        column = "average";
    return std::string(column) + (filter.SortDirection == ClanSearchRequest::descending ? " DESC" : "") + ", clan";
}

} // namespace

Json ClanSearch::Find(const Transaction& transaction, const Account& searcher, const ClanSearchRequest& filter) {
    ListChangedClans(transaction);
    const std::string statement =
        "SELECT clan FROM clanListing JOIN clans ON clans.id = clan WHERE ? IN (-1, clan) "
        "AND instr(clanListing.name, ?) > 0 AND (?3 = '' OR location IN (SELECT value FROM json_each(?3))) "
        "AND (?4 = '' OR type IN (SELECT value FROM json_each(?4))) AND score BETWEEN ? AND ? "
        "AND average BETWEEN ? AND ? AND members BETWEEN ? AND ? "
        "AND (NOT ? OR (type = ? AND members < ? AND minRank <= ?)) ORDER BY " +
        OrderOf(filter) + " LIMIT ? OFFSET ?";
    Json page = Json::List();
    for (const Database::Row& row : transaction.database.Rows(
             statement.c_str(),
             {filter.Id, Wanted(filter.Name.value_or("")), ListOf(filter.Locations), ListOf(filter.ClanTypes),
              filter.MinScore, filter.MaxScore, filter.MinAvgRank, filter.MaxAvgRank, filter.MinMembers,
              filter.MaxMembers, int(filter.HideUnavailable), std::to_underlying(ClanType::OPEN),
              transaction.data.Clans.MaxMembers, searcher.SkillRating, std::clamp(filter.Count, 0, largestPage),
              std::max(filter.Start, 0)}))
        page.Append(ClanRecords::Of(transaction, std::stoi(row[0])));
    return page;
}

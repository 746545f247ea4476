#include "localserver/clans/ClanSearch.h"

#include "engine/documents/Unicode.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/store/Transaction.h"
#include "social/clans/ClanRequests.h"

#include <algorithm>

namespace {

constexpr int largestPage = 50;

/// As much of a team as a search looks at. Whole records would hold up the races on this thread.
struct Listed {
    int id = 0;
    std::string name;
    ClanType type = ClanType::OPEN;
    int minRank = 0;
    std::string location;
    int members = 0;
    ClanRecords::Standing standing;
};

std::vector<Listed> AllClans(const Transaction& transaction) {
    std::map<int, std::vector<int>> trophies = Roster::TrophiesByClan(transaction);
    std::vector<Listed> clans;
    for (Database::Row& row :
         transaction.database.Rows("SELECT id, name, type, minRank, location FROM clans ORDER BY id")) {
        const int id = std::stoi(row[0]);
        clans.push_back({.id = id,
                         .name = std::move(row[1]),
                         .type = ClanType(std::stoi(row[2])),
                         .minRank = std::stoi(row[3]),
                         .location = std::move(row[4]),
                         .members = int(trophies[id].size()),
                         .standing = ClanRecords::StandingOf(transaction.data.Clans, trophies[id])});
    }
    return clans;
}

/// The game puts a wildcard at both ends. The database would ignore the case of Latin letters only.
bool HasName(const Listed& clan, std::string wanted) {
    std::erase(wanted, '%');
    return wanted.empty() || Texts::Lower(clan.name).contains(Texts::Lower(wanted));
}

template<class T>
bool IsAmong(const std::optional<std::vector<T>>& list, const T& value) {
    return !list || list->empty() || std::ranges::count(*list, value) > 0;
}

bool IsWithin(int least, int most, int value) {
    return value >= least && value <= most;
}

bool Fits(const ClanSearchRequest& filter, const Listed& clan) {
    return (filter.Id == -1 || filter.Id == clan.id) && HasName(clan, filter.Name.value_or("")) &&
           IsAmong(filter.Locations, clan.location) && IsAmong(filter.ClanTypes, clan.type) &&
           IsWithin(filter.MinScore, filter.MaxScore, clan.standing.score) &&
           IsWithin(filter.MinAvgRank, filter.MaxAvgRank, clan.standing.average) &&
           IsWithin(filter.MinMembers, filter.MaxMembers, clan.members);
}

bool CanJoin(const Transaction& transaction, const Account& player, const Listed& clan) {
    return clan.members < transaction.data.Clans.MaxMembers && clan.type == ClanType::OPEN &&
           clan.minRank <= player.SkillRating;
}

void Sort(std::vector<Listed>& clans, const ClanSearchRequest& filter) {
    const auto sortBy = [&](auto valueOf) {
        if (filter.SortDirection == ClanSearchRequest::descending)
            std::ranges::stable_sort(clans, std::greater(), valueOf);
        else
            std::ranges::stable_sort(clans, std::less(), valueOf);
    };
    switch (filter.Sort) {
    case ClanSearchSortType::NAME:
        return sortBy([](const Listed& clan) { return Texts::Lower(clan.name); });
    case ClanSearchSortType::ID:
        return sortBy(&Listed::id);
    case ClanSearchSortType::AVG_RANK:
        return sortBy([](const Listed& clan) { return clan.standing.average; });
    case ClanSearchSortType::SCORE:
        return sortBy([](const Listed& clan) { return clan.standing.score; });
    }
}

} // namespace

Json ClanSearch::Find(const Transaction& transaction, const Account& searcher, const ClanSearchRequest& filter) {
    std::vector<Listed> found = AllClans(transaction);
    std::erase_if(found, [&](const Listed& clan) {
        return !Fits(filter, clan) || (filter.HideUnavailable && !CanJoin(transaction, searcher, clan));
    });
    Sort(found, filter);

    const int start = std::clamp(filter.Start, 0, int(found.size()));
    const int end = std::min(start + std::clamp(filter.Count, 0, largestPage), int(found.size()));
    Json page = Json::List();
    for (int index = start; index < end; ++index)
        page.Append(ClanRecords::Of(transaction, found[index].id));
    return page;
}

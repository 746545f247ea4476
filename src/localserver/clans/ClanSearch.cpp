#include "localserver/clans/ClanSearch.h"

#include "engine/documents/Unicode.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/store/Transaction.h"
#include "social/clans/ClanRequests.h"

#include <algorithm>

namespace {

constexpr int largestPage = 50;

/// The game puts a wildcard at both ends. The database would ignore the case of Latin letters only.
bool HasName(const Json& clan, std::string wanted) {
    std::erase(wanted, '%');
    return Texts::Lower(clan["Name"].AsText()).contains(Texts::Lower(wanted));
}

template<class T>
bool IsListed(const std::optional<std::vector<T>>& list, const Json& member) {
    return !list || list->empty() || std::ranges::count(*list, member.As<T>()) > 0;
}

bool IsWithin(int least, int most, const Json& member) {
    return member.As<int>() >= least && member.As<int>() <= most;
}

bool Fits(const ClanSearchRequest& filter, const Json& clan) {
    return (filter.Id == -1 || filter.Id == clan["Id"].As<int>()) && HasName(clan, filter.Name.value_or("")) &&
           IsListed(filter.Locations, clan["Location"]) && IsListed(filter.ClanTypes, clan["ClanType"]) &&
           IsWithin(filter.MinScore, filter.MaxScore, clan["Score"]) &&
           IsWithin(filter.MinAvgRank, filter.MaxAvgRank, clan["AvgRank"]) &&
           IsWithin(filter.MinMembers, filter.MaxMembers, int(clan["Members"].Size()));
}

bool CanJoin(const Transaction& transaction, const Account& player, const Json& clan) {
    return std::cmp_less(clan["Members"].Size(), transaction.data.Clans.MaxMembers) &&
           clan["ClanType"].As<ClanType>() == ClanType::OPEN && clan["MinRank"].As<int>() <= player.SkillRating;
}

void Sort(std::vector<Json>& clans, const ClanSearchRequest& filter) {
    const auto sortBy = [&](auto valueOf) {
        if (filter.SortDirection == ClanSearchRequest::descending)
            std::ranges::stable_sort(clans, std::greater(), valueOf);
        else
            std::ranges::stable_sort(clans, std::less(), valueOf);
    };
    if (filter.Sort == ClanSearchSortType::NAME)
        return sortBy([](const Json& clan) { return Texts::Lower(clan["Name"].AsText()); });
    const char* member = filter.Sort == ClanSearchSortType::ID         ? "Id"
                         : filter.Sort == ClanSearchSortType::AVG_RANK ? "AvgRank"
                                                                       : "Score";
    sortBy([member](const Json& clan) { return clan[member].AsWhole(); });
}

} // namespace

Json ClanSearch::Find(const Transaction& transaction, const Account& searcher, const ClanSearchRequest& filter) {
    std::vector<Json> found;
    for (const Database::Row& row : transaction.database.Rows("SELECT id FROM clans ORDER BY id"))
        if (Json clan = ClanRecords::Of(transaction, std::stoi(row[0]));
            Fits(filter, clan) && (!filter.HideUnavailable || CanJoin(transaction, searcher, clan)))
            found.push_back(std::move(clan));
    Sort(found, filter);

    const int start = std::clamp(filter.Start, 0, int(found.size()));
    const int end = std::min(start + std::clamp(filter.Count, 0, largestPage), int(found.size()));
    return Json::List(std::vector(found.begin() + start, found.begin() + end));
}

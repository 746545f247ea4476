#include "localserver/clans/ClanSearch.h"

#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/store/Transaction.h"

#include <algorithm>
#include <climits>

namespace {

enum class SortBy { Score, AverageRank, Name, Id };

constexpr int largestPage = 50;

/// The game puts a wildcard at both ends. The database would ignore the case of Latin letters only.
bool HasName(const Json& clan, std::string wanted) {
    std::erase(wanted, '%');
    return Texts::Lower(clan["Name"].AsText()).contains(Texts::Lower(wanted));
}

template<class T>
bool IsListed(const Json& list, const T& value) {
    const auto listed = Read<std::optional<std::vector<T>>>(list);
    return !listed || listed->empty() || std::ranges::count(*listed, value) > 0;
}

bool IsWithin(const Json& filter, std::string_view least, std::string_view most, int value) {
    return value >= filter.Get<int>(least) && value <= filter.Get<int>(most, INT_MAX);
}

bool CanJoin(const Transaction& transaction, const Account& player, const Json& clan) {
    return std::cmp_less(clan["Members"].Size(), transaction.data.Clans.MaxMembers) &&
           clan["ClanType"].As<ClanType>() == ClanType::OPEN && clan["MinRank"].As<int>() <= player.SkillRating;
}

bool Fits(const Json& filter, const Json& clan) {
    const int id = filter.Get<int>("Id", -1);
    return (id == -1 || id == clan["Id"].As<int>()) && HasName(clan, filter.Get<std::string>("Name")) &&
           IsListed(filter["Locations"], clan["Location"].AsText()) &&
           IsListed(filter["ClanTypes"], clan["ClanType"].As<int>()) &&
           IsWithin(filter, "MinScore", "MaxScore", clan["Score"].As<int>()) &&
           IsWithin(filter, "MinAvgRank", "MaxAvgRank", clan["AvgRank"].As<int>()) &&
           IsWithin(filter, "MinMembers", "MaxMembers", int(clan["Members"].Size()));
}

void Sort(std::vector<Json>& clans, SortBy order, bool isDescending) {
    const auto isBefore = [&](const Json& first, const Json& second) {
        const Json &a = isDescending ? second : first, &b = isDescending ? first : second;
        switch (order) {
        case SortBy::Score:
            return a["Score"].AsWhole() < b["Score"].AsWhole();
        case SortBy::AverageRank:
            return a["AvgRank"].AsWhole() < b["AvgRank"].AsWhole();
        case SortBy::Name:
            return Texts::Lower(a["Name"].AsText()) < Texts::Lower(b["Name"].AsText());
        case SortBy::Id:
            return a["Id"].AsWhole() < b["Id"].AsWhole();
        }
        return false;
    };
    std::ranges::stable_sort(clans, isBefore);
}

} // namespace

Json ClanSearch::Find(const Transaction& transaction, const Account& searcher, const Json& filter) {
    std::vector<Json> found;
    for (const Database::Row& row : transaction.database.Rows("SELECT id FROM clans ORDER BY id"))
        if (Json clan = ClanRecords::Of(transaction, std::stoi(row[0]));
            Fits(filter, clan) && (!filter.Get<bool>("HideUnavailable") || CanJoin(transaction, searcher, clan)))
            found.push_back(std::move(clan));
    Sort(found, filter.Get<SortBy>("Sort"), filter.Get<int>("SortDirection", 1) == 1);

    const int start = std::clamp(filter.Get<int>("Start"), 0, int(found.size()));
    const int end =
        std::min(start + std::clamp(filter.Get<int>("Count", largestPage), 0, largestPage), int(found.size()));
    return Json::List(std::vector(found.begin() + start, found.begin() + end));
}

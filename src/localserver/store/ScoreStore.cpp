#include "localserver/store/ScoreStore.h"

#include "engine/base/Strings.h"
#include "localserver/store/Account.h"

#include <algorithm>
#include <map>

namespace {

StoredScore ScoreIn(const Database::Row& row) {
    return {.id = std::stoi(row[0]),
            .player = std::stoi(row[1]),
            .track = row[2],
            .kart = row[3],
            .seconds = ParseNumber<float>(row[4]).value(),
            .created = {std::stoll(row[5])}};
}

} // namespace

void ScoreStore::Offer(const StoredScore& score, const std::string& ghost) {
    database.Run("INSERT INTO scores (player, track, kart, seconds, created, ghost) VALUES (?, ?, ?, ?, ?, ?) "
                 "ON CONFLICT (track, player, kart) DO UPDATE "
                 "SET seconds = excluded.seconds, created = excluded.created, ghost = excluded.ghost "
                 "WHERE excluded.seconds < seconds",
                 {score.player, score.track, score.kart, double(score.seconds), score.created.ticks, ghost});
}

bool ScoreStore::HasTime(int player, const std::string& track, const std::string& kart) {
    return !database.Run("SELECT 1 FROM scores WHERE track = ? AND player = ? AND kart = ?", {track, player, kart})
                .empty();
}

std::optional<std::string> ScoreStore::Ghost(int scoreId) {
    const Database::Row row = database.Run("SELECT ghost FROM scores WHERE id = ?", {scoreId});
    return row.empty() ? std::nullopt : std::optional(row[0]);
}

ListPage<int> ScoreStore::PageOf(const std::string& list, const Database::Value& first, const Database::Value& second,
                                 const ListRequest& wanted) {
    const char* players = "";
    if (wanted.country == "friends")
        players = " WHERE player IN (SELECT ?4 UNION ALL SELECT friend FROM friends WHERE player = ?4)";
    else if (!wanted.country.empty())
        players = " WHERE player IN (SELECT id FROM listing WHERE country = ?3)";
    const std::string entries = "(SELECT * FROM (" + list + ")" + players + ")";

    ListPage<int> page{.start = wanted.start};
    if (wanted.isAroundViewer) {
        const std::string place = "SELECT (SELECT count(*) FROM " + entries +
                                  " WHERE (key, created, id) < (own.key, own.created, own.id)) FROM " + entries +
                                  " AS own WHERE player = ?4";
        const Database::Row ahead = database.Run(place.c_str(), {first, second, wanted.country, wanted.viewer});
        if (!ahead.empty())
            page.start = std::max(std::stoi(ahead[0]) - wanted.count / 2, 0);
    }
    const std::string part = "SELECT id FROM " + entries + " ORDER BY key, created, id LIMIT ?5 OFFSET ?6";
    for (const Database::Row& row :
         database.Rows(part.c_str(), {first, second, wanted.country, wanted.viewer, wanted.count, page.start}))
        page.entries.push_back(std::stoi(row[0]));
    if (page.entries.empty() && page.start > 0) {
        const std::string size = "SELECT min(count(*), ?5) FROM " + entries;
        page.start =
            std::stoi(database.Run(size.c_str(), {first, second, wanted.country, wanted.viewer, page.start}).at(0));
    }
    return page;
}

ListPage<StoredScore> ScoreStore::Board(const std::string& track, const std::string& kart, const ListRequest& wanted) {
    constexpr const char* bests =
        "SELECT score AS id, player, seconds AS key, created FROM bests WHERE track = ?1 AND isListed = 1";
    constexpr const char* withKart = "SELECT id, player, seconds AS key, created FROM scores "
                                     "WHERE track = ?1 AND kart = ?2 AND player IN (SELECT id FROM listing)";
    const ListPage<int> page = PageOf(kart.empty() ? bests : withKart, track, kart, wanted);
    ListPage<StoredScore> board{.start = page.start};
    for (const int id : page.entries)
        board.entries.push_back(
            ScoreIn(database.Run("SELECT id, player, track, kart, seconds, created FROM scores WHERE id = ?", {id})));
    return board;
}

ListPage<int> ScoreStore::Ranking(int season, int mostKept, const ListRequest& wanted) {
    return PageOf("SELECT id, id AS player, -iif(season BETWEEN 1 AND ?1, min(trophies, ?2), trophies) AS key, "
                  "0 AS created FROM listing WHERE trophies > 0",
                  season - 1, mostKept, wanted);
}

int ScoreStore::PlaceOf(const std::string& track, int player, bool amongFriends) {
    // Nearly all who are ahead are faster, and counting those takes no more than a walk along the index.
    constexpr const char* all =
        "WITH own AS (SELECT * FROM bests WHERE track = ?1 AND player = ?2) SELECT 1 + "
        "(SELECT count(*) FROM bests WHERE track = ?1 AND isListed = 1 AND seconds < (SELECT seconds FROM own)) + "
        "(SELECT count(*) FROM bests WHERE track = ?1 AND isListed = 1 AND seconds = (SELECT seconds FROM own) "
        "AND (created, score) < (SELECT created, score FROM own))";
    // SQLite keeps the order of a cross join. It would begin with all who are faster.
    constexpr const char* friends =
        "SELECT 1 + count(*) FROM friends CROSS JOIN bests ON bests.player = friend "
        "WHERE friends.player = ?2 AND track = ?1 AND isListed = 1 AND (seconds, created, score) < "
        "(SELECT seconds, created, score FROM bests WHERE track = ?1 AND player = ?2)";
    return std::stoi(database.Run(amongFriends ? friends : all, {track, player}).at(0));
}

void ScoreStore::UpdateRecord(Account& player) {
    const std::vector<Database::Row> rows = database.Rows(
        "SELECT id, player, track, kart, seconds, created FROM scores WHERE player = ? ORDER BY id", {player.Id});
    player.Highscores.clear();
    std::map<std::string, std::pair<int, int>> places;
    for (const Database::Row& row : rows) {
        const StoredScore score = ScoreIn(row);
        const auto [place, isNew] = places.try_emplace(score.track);
        if (isNew)
            place->second = {PlaceOf(score.track, player.Id, false), PlaceOf(score.track, player.Id, true)};
        player.Highscores.push_back({.Id = score.id,
                                     .Leaderboard = score.track,
                                     .Score = score.seconds,
                                     .Filter = score.kart,
                                     .GlobalPosition = place->second.first,
                                     .FriendsPosition = place->second.second});
    }
}

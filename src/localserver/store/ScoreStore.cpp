#include "localserver/store/ScoreStore.h"

#include "engine/base/Strings.h"
#include "localserver/store/Account.h"
#include "localserver/store/Database.h"

#include <map>
#include <set>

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

std::optional<std::string> ScoreStore::Ghost(int scoreId) {
    const Database::Row row = database.Run("SELECT ghost FROM scores WHERE id = ?", {scoreId});
    return row.empty() ? std::nullopt : std::optional(row[0]);
}

std::vector<StoredScore> ScoreStore::Board(const std::string& track, const std::string& kart,
                                           const std::string& country, int viewer) {
    const std::vector<Database::Row> rows = database.Rows(
        "SELECT scores.id, player, track, kart, seconds, created FROM scores JOIN listing ON listing.id = player "
        "WHERE track = ? AND ? IN ('', kart) AND (? IN ('', country) OR ? = 'friends' AND (player = ? OR "
        "player IN (SELECT friend FROM friends WHERE player = ?))) ORDER BY seconds, created, scores.id",
        {track, kart, country, country, viewer, viewer});
    std::vector<StoredScore> board;
    std::set<int> players;
    for (const Database::Row& row : rows)
        if (StoredScore score = ScoreIn(row); players.insert(score.player).second)
            board.push_back(std::move(score));
    return board;
}

std::vector<int> ScoreStore::Ranking(const std::string& country, int viewer, int season, int mostKept) {
    const std::vector<Database::Row> rows =
        database.Rows("SELECT id FROM listing WHERE trophies > 0 AND (? IN ('', country) OR "
                      "? = 'friends' AND (id = ? OR id IN (SELECT friend FROM friends WHERE player = ?))) "
                      "ORDER BY iif(season BETWEEN 1 AND ?, min(trophies, ?), trophies) DESC, id",
                      {country, country, viewer, viewer, season - 1, mostKept});
    std::vector<int> players;
    for (const Database::Row& row : rows)
        players.push_back(std::stoi(row[0]));
    return players;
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

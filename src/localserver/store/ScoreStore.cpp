#include "localserver/store/ScoreStore.h"

#include "engine/base/Strings.h"
#include "localserver/store/Account.h"
#include "localserver/store/Database.h"

#include <algorithm>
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
        "SELECT scores.id, player, track, kart, seconds, created FROM scores JOIN listed ON listed.id = player "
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
    const std::vector<Database::Row> rows = database.Rows(
        "SELECT id FROM listed JOIN players USING (id) WHERE trophies > 0 AND (? IN ('', country) OR "
        "? = 'friends' AND (id = ? OR id IN (SELECT friend FROM friends WHERE player = ?))) "
        "ORDER BY iif(json_extract(hidden, '$.season') BETWEEN 1 AND ?, min(trophies, ?), trophies) DESC, id",
        {country, country, viewer, viewer, season - 1, mostKept});
    std::vector<int> players;
    for (const Database::Row& row : rows)
        players.push_back(std::stoi(row[0]));
    return players;
}

void ScoreStore::UpdateRecord(Account& player) {
    const std::vector<Database::Row> rows = database.Rows(
        "SELECT id, player, track, kart, seconds, created FROM scores WHERE player = ? ORDER BY id", {player.Id});
    player.Highscores.clear();
    for (const Database::Row& row : rows) {
        const StoredScore score = ScoreIn(row);
        const auto placeAmong = [&](const std::string& country) {
            const std::vector<StoredScore> board = Board(score.track, "", country, player.Id);
            return int(std::ranges::find(board, player.Id, &StoredScore::player) - board.begin()) + 1;
        };
        player.Highscores.push_back({.Id = score.id,
                                     .Leaderboard = score.track,
                                     .Score = score.seconds,
                                     .Filter = score.kart,
                                     .GlobalPosition = placeAmong(""),
                                     .FriendsPosition = placeAmong("friends")});
    }
}

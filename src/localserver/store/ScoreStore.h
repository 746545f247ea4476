#pragma once

#include "engine/time/DateTime.h"

#include <optional>
#include <string>
#include <vector>

class Database;
struct Account;

struct StoredScore {
    int id = 0;
    int player = 0;
    std::string track;
    std::string kart;
    float seconds = 0;
    DateTime created;
};

/// Each player's best time for a track and kart, with its ghost, and the lists that are made of them and of the
/// trophies. Banned players are in no list. An empty kart or country stands for all, the country "friends" for the
/// viewer and their friends.
class ScoreStore {
public:
    explicit ScoreStore(Database& database) : database(database) {}

    /// Keeps it only if it beats the player's time there, so a score that comes twice counts once.
    void Offer(const StoredScore& score, const std::string& ghost);
    std::optional<std::string> Ghost(int scoreId);

    /// The best of each player, fastest first; of equal times the earlier.
    std::vector<StoredScore> Board(const std::string& track, const std::string& kart, const std::string& country,
                                   int viewer);
    /// The ids of all who have trophies, most first. Who was last seen before this season still has the trophies of
    /// then in their record, and counts with `mostKept` at most.
    std::vector<int> Ranking(const std::string& country, int viewer, int season, int mostKept);
    /// Writes the player's times into their record, with the places that they hold now.
    void UpdateRecord(Account& player);

private:
    /// Of the player's best time on the track, counted from 1.
    int PlaceOf(const std::string& track, int player, bool amongFriends);

    Database& database;
};

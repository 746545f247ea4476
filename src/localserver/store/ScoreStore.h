#pragma once

#include "engine/time/DateTime.h"
#include "localserver/store/Database.h"

struct Account;

struct StoredScore {
    int id = 0;
    int player = 0;
    std::string track;
    std::string kart;
    float seconds = 0;
    DateTime created;
};

/// Which players a list is about, and which part of it is wanted. An empty country stands for all, and "friends" for
/// the viewer and their friends.
struct ListRequest {
    int viewer = 0;
    std::string country;
    int start = 0;
    int count = 0;
    /// Then the viewer stands in the middle; `start` only counts if they aren't in the list.
    bool isAroundViewer = false;
};

template<class Entry>
struct ListPage {
    /// How many come before them.
    int start = 0;
    std::vector<Entry> entries;
};

/// Each player's best time for a track and kart, with its ghost, and the lists that are made of them and of the
/// trophies. Banned players are in no list.
class ScoreStore {
public:
    explicit ScoreStore(Database& database) : database(database) {}

    /// Keeps it only if it beats the player's time there, so a score that comes twice counts once.
    void Offer(const StoredScore& score, const std::string& ghost);
    bool HasTime(int player, const std::string& track, const std::string& kart);
    std::optional<std::string> Ghost(int scoreId);

    /// The best of each player, fastest first; of equal times the earlier. An empty kart stands for all.
    ListPage<StoredScore> Board(const std::string& track, const std::string& kart, const ListRequest& wanted);
    /// The ids of all who have trophies, most first. Who was last seen before this season still has the trophies of
    /// then in their record, and counts with `mostKept` at most.
    ListPage<int> Ranking(int season, int mostKept, const ListRequest& wanted);
    /// Writes the player's times into their record, with the places that they hold now.
    void UpdateRecord(Account& player);

private:
    /// Of the player's best time on the track, counted from 1.
    int PlaceOf(const std::string& track, int player, bool amongFriends);
    /// Of a list that is selected as id, player, key and created, and sorted by the last two. Gives the ids.
    ListPage<int> PageOf(const std::string& list, const Database::Value& first, const Database::Value& second,
                         const ListRequest& wanted);

    Database& database;
};

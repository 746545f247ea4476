#pragma once

#include "engine/documents/Json.h"
#include "engine/time/DateTime.h"

#include <functional>
#include <memory>
#include <optional>

class User;

enum class LeaderboardType { UNKNOWN, TIME_TRIAL, SKILL_RATING };

/// One entry of a leaderboard, with the ghost that drove it.
class HighscoreItem : public std::enable_shared_from_this<HighscoreItem> {
public:
    /// The score of somebody without a time, and the place of somebody who isn't listed.
    static constexpr int none = -1;

    /// An entry of the server's list. Throws a `JsonError`.
    static std::shared_ptr<HighscoreItem> FromJson(const Json& entry);
    /// The player's own best on that track, with any kart.
    static std::shared_ptr<HighscoreItem> OwnBest(const std::string& trackID, bool amongFriends = false);

    bool HasTime() const { return Score > 1; }
    bool HasMetadata() const { return !Metadata.empty(); }
    /// Null while `Metadata` is no JSON object.
    const Json* MetadataJson() const;
    /// Fetches `Metadata` unless it is there, and tells once whether it is.
    void GetMetadata(std::function<void(bool)> callback);

    /// 0 for a time that the server doesn't have.
    int Id = 0;
    /// The track's id.
    std::string Leaderboard;
    /// In seconds.
    float Score = 0;
    DateTime Created;
    /// The kart's id.
    std::string Filter;
    /// The ghost's text, once it has been fetched.
    std::string Metadata;
    std::shared_ptr<::User> User;
    /// In the list that shows it, from 1.
    int Position = 0;
    LeaderboardType HighscoreType = LeaderboardType::UNKNOWN;

private:
    mutable std::optional<Json> MetadataCache;
};

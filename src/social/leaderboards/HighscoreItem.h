#pragma once

#include <memory>
#include <string>

class User;

/// One entry of a leaderboard, with the ghost that drove it.
class HighscoreItem {
public:
    bool HasMetadata() const { return !Metadata.empty(); }

    int Id = 0;
    /// In seconds.
    float Score = 0;
    std::shared_ptr<::User> User;
    /// The ghost's text, once it has been fetched.
    std::string Metadata;
};

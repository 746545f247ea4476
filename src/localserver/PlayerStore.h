#pragma once

#include "backend/player/User.h"
#include "localserver/Database.h"

#include <optional>

/// The players' accounts. GUIDs and tokens let their holders in, so only their digests are stored: a record comes back
/// with the secrets that it was asked for by, and no others.
class PlayerStore {
public:
    explicit PlayerStore(const std::filesystem::path& file);

    void InTransaction(const std::function<void()>& work) { database.InTransaction(work); }

    /// A new account with this record, under a new id and GUID.
    User Create(User record);
    void Save(User player);

    std::optional<User> FindById(int id);
    std::optional<User> FindByGuid(const std::string& guid);
    /// Only with the token of the player's latest login.
    std::optional<User> FindLoggedIn(const std::string& guid, const std::string& token);

    /// Gives the player a new token. The old one is no longer accepted.
    void BeginSession(User& player);
    /// Notes a request of the current session by its signature; false when it was noted before.
    bool NoteRequest(const User& player, const std::string& signature);

private:
    Database database;
};

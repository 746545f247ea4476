#pragma once

#include "localserver/store/Account.h"

#include <optional>

class Database;

/// The tables of the players' accounts. GUIDs and tokens let their holders in, so only their digests are stored, and a
/// loaded account has neither.
class PlayerStore {
public:
    explicit PlayerStore(Database& database) : database(database) {}

    /// Gives the id of a new account that this GUID opens.
    int Create(Account account, const std::string& guid);
    std::optional<Account> Load(int id);
    void Save(Account account);
    /// Empty for an unknown player.
    std::string NameOf(int id);
    /// Only the id stays, so that it is never given to another player.
    void Delete(int id);

    std::optional<int> IdOf(const std::string& guid);
    /// Only with the token of the player's latest login.
    std::optional<int> IdOfLoggedIn(const std::string& guid, const std::string& token);
    /// Gives a new token. The old one is no longer accepted.
    std::string BeginSession(int id);

    /// What the request of this session with that signature was answered. Of older requests only the fact is kept,
    /// and the text is empty.
    std::optional<std::string> EarlierReply(int id, const std::string& signature);
    void KeepReply(int id, const std::string& signature, const std::string& reply);

private:
    Database& database;
};

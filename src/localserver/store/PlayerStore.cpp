#include "localserver/store/PlayerStore.h"

#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "localserver/store/Database.h"

namespace {

// Bots and ghosts take their small member numbers in a room as ids, and must never be mistaken for a player.
constexpr int64_t firstId = 100001;
constexpr size_t tokenLength = 32;
constexpr int64_t repliesKept = 32;

std::optional<int> IdIn(const Database::Row& row) {
    return row.empty() ? std::nullopt : std::optional(std::stoi(row[0]));
}

} // namespace

int PlayerStore::Create(Account account, const std::string& guid) {
    const int id = *IdIn(database.Run("SELECT coalesce(max(id) + 1, ?) FROM players", {firstId}));
    database.Run("INSERT INTO players (id, guidDigest) VALUES (?, ?)", {id, Codes::Sha1(guid)});
    account.Id = id;
    Save(std::move(account));
    return id;
}

std::optional<Account> PlayerStore::Load(int id) {
    const Database::Row row =
        database.Run("SELECT record, hidden FROM players WHERE id = ? AND record IS NOT NULL", {id});
    if (row.empty())
        return std::nullopt;
    return Account{Read<User>(Json::ParseOrThrow(row[0])), Read<HiddenRecord>(Json::ParseOrThrow(row[1]))};
}

void PlayerStore::Save(Account account) {
    account.UserGuid.clear();
    account.Token.clear();
    // They are news for one reply.
    account.Rewards.clear();
    account.UnlockedCar.clear();
    // `ClanRecords` puts these into each reply.
    account.Clan.reset();
    account.ClanInvites.clear();
    database.Run("UPDATE players SET record = ?, hidden = ? WHERE id = ?",
                 {account.Record().Text(), Write(account.hidden).Text(), account.Id});
}

std::string PlayerStore::NameOf(int id) {
    const Database::Row row = database.Run("SELECT name FROM cards WHERE id = ?", {id});
    return row.empty() ? "" : row[0];
}

void PlayerStore::Delete(int id) {
    database.Run("UPDATE players SET guidDigest = 'deleted ' || id, tokenDigest = NULL, record = NULL, hidden = '{}' "
                 "WHERE id = ?",
                 {id});
    database.Run("DELETE FROM requests WHERE player = ?", {id});
    database.Run("DELETE FROM scores WHERE player = ?", {id});
    database.Run("DELETE FROM receipts WHERE player = ?", {id});
    database.Run("DELETE FROM clanInvites WHERE player = ?", {id});
    database.Run("DELETE FROM clanRewards WHERE player = ?", {id});
    database.Run("DELETE FROM friends WHERE ? IN (player, friend)", {id});
    database.Run("DELETE FROM friendRequests WHERE ? IN (sender, receiver)", {id});
    database.Run("DELETE FROM friendCodes WHERE player = ?", {id});
    database.Run("DELETE FROM raceInvites WHERE ? IN (inviter, player)", {id});
}

std::optional<int> PlayerStore::IdOf(const std::string& guid) {
    return IdIn(database.Run("SELECT id FROM players WHERE guidDigest = ?", {Codes::Sha1(guid)}));
}

std::optional<int> PlayerStore::IdOfLoggedIn(const std::string& guid, const std::string& token) {
    return IdIn(database.Run("SELECT id FROM players WHERE guidDigest = ? AND tokenDigest = ?",
                             {Codes::Sha1(guid), Codes::Sha1(token)}));
}

std::string PlayerStore::BeginSession(int id) {
    const std::string token = Codes::NewSecret(tokenLength);
    database.Run("UPDATE players SET tokenDigest = ? WHERE id = ?", {Codes::Sha1(token), id});
    database.Run("DELETE FROM requests WHERE player = ?", {id});
    return token;
}

std::optional<std::string> PlayerStore::EarlierReply(int id, const std::string& signature) {
    const Database::Row row =
        database.Run("SELECT reply FROM requests WHERE player = ? AND signature = ?", {id, signature});
    return row.empty() ? std::nullopt : std::optional(row[0]);
}

void PlayerStore::KeepReply(int id, const std::string& signature, const std::string& reply) {
    database.Run("INSERT INTO requests VALUES (?, ?, ?)", {id, signature, reply});
    database.Run("UPDATE requests SET reply = NULL WHERE rowid = "
                 "(SELECT rowid FROM requests WHERE player = ? ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
                 {id, repliesKept});
}

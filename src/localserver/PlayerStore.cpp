/*
 * Keeps each account as a JSON record in SQLite, beside digests of its GUID and token. A lookup
 * digests the given secret and compares that, so the plain one is never needed from the file.
 * `Create` makes the row that the other methods work on; `BeginSession` then sets the token that
 * `FindLoggedIn` accepts and empties the list that `NoteRequest` fills.
 */
#include "localserver/PlayerStore.h"

#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"

namespace {

// Bots and ghosts take their small member numbers in a room as ids, and must never be mistaken for a player.
constexpr int64_t firstId = 100001;
constexpr size_t tokenLength = 32;

// `Save` blanks the secrets in the stored record, so those that the caller searched by are put
// back here. `FindById` knows neither, and both stay empty.
std::optional<User> RecordIn(const Database::Row& row, const std::string& guid = {}, const std::string& token = {}) {
    if (row.empty())
        return std::nullopt;
    User player = Read<User>(Json::ParseOrThrow(row[0]));
    player.UserGuid = guid;
    player.Token = token;
    return player;
}

} // namespace

PlayerStore::PlayerStore(const std::filesystem::path& file) : database(file) {
    database.Run("CREATE TABLE IF NOT EXISTS players "
                 "(id INTEGER PRIMARY KEY, guidDigest TEXT UNIQUE NOT NULL, tokenDigest TEXT, record TEXT)");
    database.Run("CREATE TABLE IF NOT EXISTS requests "
                 "(player INTEGER, signature TEXT, PRIMARY KEY (player, signature))");
}

User PlayerStore::Create(User record) {
    // The maximum of an empty table is NULL, so the first player gets 100001 and the next 100002.
    record.Id = std::stoi(database.Run("SELECT coalesce(max(id) + 1, ?) FROM players", {firstId})[0]);
    record.UserGuid = Codes::NewUuid();
    // The row must exist before `Save`, which only updates.
    database.Run("INSERT INTO players (id, guidDigest) VALUES (?, ?)", {record.Id, Codes::Sha1(record.UserGuid)});
    Save(record);
    return record;
}

// Takes a copy, so clearing the secrets doesn't touch the caller's player.
void PlayerStore::Save(User player) {
    player.UserGuid.clear();
    player.Token.clear();
    database.Run("UPDATE players SET record = ? WHERE id = ?", {Write(player).Text(), player.Id});
}

std::optional<User> PlayerStore::FindById(int id) {
    return RecordIn(database.Run("SELECT record FROM players WHERE id = ?", {id}));
}

std::optional<User> PlayerStore::FindByGuid(const std::string& guid) {
    return RecordIn(database.Run("SELECT record FROM players WHERE guidDigest = ?", {Codes::Sha1(guid)}), guid);
}

std::optional<User> PlayerStore::FindLoggedIn(const std::string& guid, const std::string& token) {
    const Database::Row row = database.Run("SELECT record FROM players WHERE guidDigest = ? AND tokenDigest = ?",
                                           {Codes::Sha1(guid), Codes::Sha1(token)});
    return RecordIn(row, guid, token);
}

void PlayerStore::BeginSession(User& player) {
    player.Token = Codes::NewSecret(tokenLength);
    // Overwriting the digest is what ends the former session: its token no longer matches any row.
    database.Run("UPDATE players SET tokenDigest = ? WHERE id = ?", {Codes::Sha1(player.Token), player.Id});
    // Signatures count within one session only, and this keeps the table from growing with each
    // login.
    database.Run("DELETE FROM requests WHERE player = ?", {player.Id});
}

bool PlayerStore::NoteRequest(const User& player, const std::string& signature) {
    // An ignored duplicate returns no row. The first time a signature comes, the 1 comes back and
    // the result is true; the second time the row is empty and it is false.
    return !database.Run("INSERT OR IGNORE INTO requests VALUES (?, ?) RETURNING 1", {player.Id, signature}).empty();
}

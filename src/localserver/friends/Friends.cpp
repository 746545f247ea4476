#include "localserver/friends/Friends.h"

#include "backend/player/PlayerDataHelper.h"
#include "engine/documents/Codes.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/store/Transaction.h"

namespace {

constexpr int mostFriends = 100, mostOpenRequests = 50;

int Count(const Transaction& transaction, const char* statement, int player) {
    return std::stoi(transaction.database.Run(statement, {player}).at(0));
}

bool HasAsked(const Transaction& transaction, int sender, int receiver) {
    return !transaction.database
                .Run("SELECT 1 FROM friendRequests WHERE sender = ? AND receiver = ?", {sender, receiver})
                .empty();
}

void Befriend(const Transaction& transaction, int player, int other) {
    for (const auto [one, friendOfOne] : {std::pair(player, other), std::pair(other, player)}) {
        Require(Count(transaction, "SELECT count(*) FROM friends WHERE player = ?", one) < mostFriends,
                "One of you has too many friends", Refusal::Status::Conflict);
        transaction.database.Run("INSERT INTO friends (player, friend) VALUES (?, ?)", {one, friendOfOne});
        transaction.database.Run("DELETE FROM friendRequests WHERE sender = ? AND receiver = ?", {one, friendOfOne});
    }
}

Json CardIn(const Database::Row& row) {
    return Json::Object({{"Id", std::stoi(row[0])},
                         {"Username", row[1]},
                         {"Country", row[2]},
                         {"Region", row[3]},
                         {"SkillRating", std::stoi(row[4])},
                         {"LastLogin", row[5]},
                         {"ZestPassActive", row[6] == "1"}});
}

std::vector<Database::Row> Cards(const Transaction& transaction, const std::string& players, int player) {
    // Who hasn't been here since a season ended is still to be set back.
    return transaction.database.Rows(
        ("SELECT id, name, country, region, iif(isPast, min(trophies, ?), trophies), "
         "lastLogin, hasPass AND NOT isPast FROM "
         "(SELECT *, season BETWEEN 1 AND ? AS isPast FROM cards WHERE id IN (" +
         players + "))")
            .c_str(),
        {transaction.data.Rank.SeasonResetRank, SeasonCalendar::Current(transaction).number - 1, player});
}

} // namespace

bool Friends::AreFriends(const Transaction& transaction, int player, int other) {
    return !transaction.database.Run("SELECT 1 FROM friends WHERE player = ? AND friend = ?", {player, other}).empty();
}

Json Friends::Of(const Transaction& transaction, int player, List list) {
    constexpr const char* selections[] = {"SELECT friend FROM friends WHERE player = ?",
                                          "SELECT sender FROM friendRequests WHERE receiver = ?",
                                          "SELECT receiver FROM friendRequests WHERE sender = ?"};
    Json cards = Json::List();
    for (const Database::Row& row : Cards(transaction, selections[int(list)], player))
        cards.Append(CardIn(row));
    return cards;
}

Json Friends::Card(const Transaction& transaction, int player) {
    const std::vector<Database::Row> rows = Cards(transaction, "?", player);
    return rows.empty() ? Json() : CardIn(rows.front());
}

void Friends::Ask(Transaction& transaction, int player, int other) {
    const std::optional<Account> asked = transaction.world.players.Load(other);
    Require(asked.has_value() && other != player, "There is no such player", Refusal::Status::NotFound);
    Require(!AreFriends(transaction, player, other) && !HasAsked(transaction, player, other),
            "You have asked this player already", Refusal::Status::Conflict);
    if (HasAsked(transaction, other, player))
        return Befriend(transaction, player, other);
    Require(PlayerDataHelper::InvitesAllowed(asked->UserData), "This player takes no invitations",
            Refusal::Status::Forbidden);
    Require(Count(transaction, "SELECT count(*) FROM friendRequests WHERE sender = ?", player) < mostOpenRequests &&
                Count(transaction, "SELECT count(*) FROM friendRequests WHERE receiver = ?", other) < mostOpenRequests,
            "Too many requests are open");
    transaction.database.Run("INSERT INTO friendRequests (sender, receiver) VALUES (?, ?)", {player, other});
}

void Friends::Confirm(Transaction& transaction, int player, int other) {
    Require(HasAsked(transaction, other, player), "This player hasn't asked you", Refusal::Status::Conflict);
    Befriend(transaction, player, other);
}

void Friends::Decline(Transaction& transaction, int player, int other) {
    for (const auto [one, another] : {std::pair(player, other), std::pair(other, player)}) {
        transaction.database.Run("DELETE FROM friends WHERE player = ? AND friend = ?", {one, another});
        transaction.database.Run("DELETE FROM friendRequests WHERE sender = ? AND receiver = ?", {one, another});
        transaction.database.Run("DELETE FROM raceInvites WHERE inviter = ? AND player = ?", {one, another});
    }
}

std::string Friends::CodeOf(Transaction& transaction, int player) {
    constexpr size_t codeLength = 16;
    transaction.database.Run("INSERT OR IGNORE INTO friendCodes (player, code) VALUES (?, ?)",
                             {player, Codes::NewSecret(codeLength)});
    return transaction.database.Run("SELECT code FROM friendCodes WHERE player = ?", {player}).at(0);
}

int Friends::AddByCode(Transaction& transaction, int player, const std::string& code) {
    const Database::Row row = transaction.database.Run("SELECT player FROM friendCodes WHERE code = ?", {code});
    Require(!row.empty(), "There is no such link", Refusal::Status::NotFound);
    const int owner = std::stoi(row[0]);
    Require(owner != player, "This link is your own");
    if (!AreFriends(transaction, player, owner))
        Befriend(transaction, player, owner);
    return owner;
}

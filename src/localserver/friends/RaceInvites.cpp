#include "localserver/friends/RaceInvites.h"

#include "backend/player/PlayerDataHelper.h"
#include "localserver/friends/Friends.h"
#include "localserver/store/Transaction.h"
#include "net/room/RoomKeys.h"

void RaceInvites::Send(const Transaction& transaction, int inviter, int player, Json room) {
    constexpr double secondsOpen = 120;
    Require(Friends::AreFriends(transaction, inviter, player), "Only friends can be invited",
            Refusal::Status::Forbidden);
    const std::optional<Account> invited = transaction.world.players.Load(player);
    Require(invited && PlayerDataHelper::InvitesAllowed(invited->UserData), "This player takes no invitations",
            Refusal::Status::Forbidden);
    // An invitation opens the room without its password.
    room.Remove(RoomKeys::password);
    room.Remove("Weapons");
    transaction.database.Run("INSERT OR REPLACE INTO raceInvites (inviter, player, room, expires) VALUES (?, ?, ?, ?)",
                             {inviter, player, room.Text(), transaction.now.AddSeconds(secondsOpen).ticks});
}

Json RaceInvites::OpenOnes(const Transaction& transaction, int player) {
    transaction.database.Run("DELETE FROM raceInvites WHERE expires <= ?", {transaction.now.ticks});
    Json invites = Json::List();
    for (const Database::Row& row : transaction.database.Rows(
             "SELECT id, inviter, room, expires FROM raceInvites WHERE player = ? ORDER BY id", {player}))
        invites.Append(Json::Object({{"Id", std::stoi(row[0])},
                                     {"InviterUser", Friends::Card(transaction, std::stoi(row[1]))},
                                     {"RoomData", row[2]},
                                     {"ExpirationTime", DateTime{std::stoll(row[3])}.Iso()}}));
    return invites;
}

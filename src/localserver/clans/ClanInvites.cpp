#include "localserver/clans/ClanInvites.h"

#include "backend/player/PlayerDataHelper.h"
#include "engine/documents/Codes.h"
#include "localserver/clans/Membership.h"
#include "localserver/store/Transaction.h"

namespace {

constexpr int mostOpenInvites = 20;

void KeepCode(const Transaction& transaction, int clan, const std::string& code) {
    constexpr size_t shortestCode = 16;
    constexpr int mostCodes = 20;
    constexpr double secondsCodeStands = 7 * 24 * 3600;
    Require(code.size() >= shortestCode, "The code could be guessed");
    transaction.database.Run("INSERT OR REPLACE INTO clanCodes (digest, clan, expires) VALUES (?, ?, ?)",
                             {Codes::Sha1(code), clan, transaction.now.AddSeconds(secondsCodeStands).ticks});
    transaction.database.Run("DELETE FROM clanCodes WHERE clan = ? AND expires <= "
                             "(SELECT expires FROM clanCodes WHERE clan = ? ORDER BY expires DESC LIMIT 1 OFFSET ?)",
                             {clan, clan, mostCodes});
}

} // namespace

void ClanInvites::Send(Transaction& transaction, const Account& inviter, int player, const std::string& code) {
    const Teammate teammate = Membership::Of(transaction, inviter.Id);
    const bool isClosed = transaction.database.Run("SELECT type FROM clans WHERE id = ?", {teammate.clan}).at(0) ==
                          std::to_string(int(ClanType::CLOSED));
    Require(!isClosed || teammate.level >= transaction.data.Clans.SeniorLevel,
            "Only leaders can invite into a closed team", Refusal::Status::Forbidden);
    if (player == 0)
        return KeepCode(transaction, teammate.clan, code);

    const std::optional<Account> invited = transaction.world.players.Load(player);
    Require(invited.has_value(), "There is no such player", Refusal::Status::NotFound);
    Require(PlayerDataHelper::InvitesAllowed(invited->UserData), "This player takes no invitations",
            Refusal::Status::Forbidden);
    Require(Roster::ClanOf(transaction.database, player) != teammate.clan, "This player is in your team already",
            Refusal::Status::Conflict);
    Require(!IsInvited(transaction, player, teammate.clan, {}), "This player is invited already",
            Refusal::Status::Conflict);
    const Database::Row open = transaction.database.Run("SELECT count(*) FROM clanInvites WHERE player = ?", {player});
    Require(std::stoi(open[0]) < mostOpenInvites, "This player has too many invitations", Refusal::Status::Conflict);
    transaction.database.Run("INSERT INTO clanInvites (player, clan, message) VALUES (?, ?, ?)",
                             {player, teammate.clan, inviter.Username});
}

void ClanInvites::Reject(Transaction& transaction, int player, int clan) {
    transaction.database.Run("DELETE FROM clanInvites WHERE player = ? AND clan = ?", {player, clan});
}

bool ClanInvites::IsInvited(const Transaction& transaction, int player, int clan, const std::string& code) {
    const Database::Row row =
        transaction.database.Run("SELECT EXISTS (SELECT 1 FROM clanInvites WHERE player = ? AND clan = ?) OR "
                                 "EXISTS (SELECT 1 FROM clanCodes WHERE digest = ? AND clan = ? AND expires > ?)",
                                 {player, clan, Codes::Sha1(code), clan, transaction.now.ticks});
    return row[0] == "1";
}

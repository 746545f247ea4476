#include "localserver/clans/Membership.h"

#include "localserver/clans/ClanInvites.h"
#include "localserver/store/Transaction.h"
#include "social/clans/ClanRequests.h"

#include <algorithm>

namespace {

constexpr int mostSeniors = 2;

void SetLevel(const Transaction& transaction, int player, int level) {
    transaction.database.Run("UPDATE clanMembers SET level = ? WHERE player = ?", {level, player});
}

/// All that the team had goes with it.
void Disband(Database& database, int clan) {
    database.Run("DELETE FROM clans WHERE id = ?", {clan});
    database.Run("DELETE FROM clanInvites WHERE clan = ?", {clan});
    database.Run("DELETE FROM clanCodes WHERE clan = ?", {clan});
    database.Run("DELETE FROM clanMessages WHERE clan = ?", {clan});
    database.Run("DELETE FROM clanQuests WHERE clan = ?", {clan});
    database.Run("DELETE FROM clanSeasons WHERE clan = ?", {clan});
}

Refusal TooFewTrophies(int needed, int trophies) {
    // The client takes this text apart to show both numbers.
    return Refusal(fmt::format("Join refused = {}. Min: {}, Rank: {}", ClanJoinRefusal::lowRank, needed, trophies),
                   Refusal::Status::Forbidden);
}

} // namespace

Teammate Membership::Of(const Transaction& transaction, int player) {
    std::optional<Teammate> teammate = Roster::Find(transaction, player);
    Require(teammate.has_value(), "You are in no team", Refusal::Status::Conflict);
    return std::move(*teammate);
}

void Membership::Add(Transaction& transaction, int player, int clan, int level) {
    Require(Roster::ClanOf(transaction.database, player) == 0, "You are in a team already", Refusal::Status::Conflict);
    Require(std::ssize(Roster::PlayersOf(transaction.database, clan)) < transaction.data.Clans.MaxMembers,
            ClanJoinRefusal::full, Refusal::Status::Conflict);
    transaction.database.Run("INSERT INTO clanMembers (player, clan, level, joined) VALUES (?, ?, ?, ?)",
                             {player, clan, level, transaction.now.ticks});
    transaction.database.Run("DELETE FROM clanInvites WHERE player = ?", {player});
}

void Membership::Join(Transaction& transaction, int player, int clan, const std::string& code) {
    const SharedClans& rules = transaction.data.Clans;
    Require(rules.ClansEnabled, "No teams can be joined now");
    const Database::Row row = transaction.database.Run("SELECT type, minRank FROM clans WHERE id = ?", {clan});
    Require(!row.empty(), "There is no such team", Refusal::Status::NotFound);
    if (!ClanInvites::IsInvited(transaction, player, clan, code)) {
        Require(std::stoi(row[0]) == int(ClanType::OPEN), ClanJoinRefusal::notInvited, Refusal::Status::Forbidden);
        const int minRank = std::stoi(row[1]), trophies = transaction.Player(player).SkillRating;
        if (trophies < minRank)
            throw TooFewTrophies(minRank, trophies);
    }
    Add(transaction, player, clan, rules.DefaultLevel);
}

void Membership::Leave(Transaction& transaction, int player) {
    const int clan = Roster::ClanOf(transaction.database, player);
    if (clan == 0)
        return;
    transaction.database.Run("DELETE FROM clanMembers WHERE player = ?", {player});
    transaction.database.Run("UPDATE partRequests SET isOpen = 0 WHERE player = ?", {player});
    const std::vector<Teammate> others = Roster::MembersOf(transaction, clan);
    if (others.empty())
        return Disband(transaction.database, clan);
    const auto next =
        std::ranges::max_element(others, {}, [](const Teammate& each) { return std::pair(each.level, each.trophies); });
    SetLevel(transaction, next->player, std::max(next->level, transaction.data.Clans.LeaderLevel));
}

void Membership::Kick(Transaction& transaction, int actor, int clan, int player) {
    const Teammate kicker = Of(transaction, actor);
    const std::optional<Teammate> kicked = Roster::Find(transaction, player);
    Require(kicker.clan == clan && kicked && kicked->clan == clan, "This player isn't in your team",
            Refusal::Status::Conflict);
    const SharedClans& rules = transaction.data.Clans;
    Require(actor == player || kicker.level == rules.LeaderLevel ||
                (kicker.level == rules.SeniorLevel && kicked->level < rules.SeniorLevel),
            "You can't remove this player", Refusal::Status::Forbidden);
    Leave(transaction, player);
}

void Membership::ChangeLevel(Transaction& transaction, int actor, int player, int level) {
    const SharedClans& rules = transaction.data.Clans;
    const Teammate leader = Of(transaction, actor);
    const std::optional<Teammate> member = Roster::Find(transaction, player);
    Require(leader.level == rules.LeaderLevel, "Only the leader can do this", Refusal::Status::Forbidden);
    Require(member && member->clan == leader.clan && player != actor, "This player isn't in your team",
            Refusal::Status::Conflict);
    Require(level == rules.DefaultLevel || level == rules.SeniorLevel || level == rules.LeaderLevel,
            "There is no such rank");
    if (level == rules.SeniorLevel) {
        const std::vector<Teammate> members = Roster::MembersOf(transaction, leader.clan);
        Require(std::ranges::count(members, level, &Teammate::level) < mostSeniors, "The team has enough co-leaders",
                Refusal::Status::Conflict);
    } else if (level == rules.LeaderLevel) {
        Require(member->level == rules.SeniorLevel, "Only a co-leader can become the leader");
        SetLevel(transaction, actor, rules.SeniorLevel);
    }
    SetLevel(transaction, player, level);
}

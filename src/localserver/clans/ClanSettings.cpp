#include "localserver/clans/ClanSettings.h"

#include "engine/documents/Unicode.h"
#include "localserver/clans/Membership.h"
#include "localserver/economy/Wallet.h"
#include "localserver/store/TextRules.h"
#include "localserver/store/Transaction.h"
#include "social/clans/ClanRequests.h"

#include <algorithm>

namespace {

constexpr int longestDescription = 200;
constexpr int highestMinRank = 25000;

/// The short names of regions and badges.
std::string CodeIn(const Json& wanted, std::string_view member) {
    constexpr size_t longestCode = 16;
    const auto isPlain = [](char each) { return std::isalnum(static_cast<unsigned char>(each)) || each == '_'; };
    std::string code = wanted.Get<std::string>(member);
    Require(code.size() <= longestCode && std::ranges::all_of(code, isPlain),
            "There is no such " + std::string(member));
    return code;
}

/// The colour, pattern and icon, by their numbers in the game.
std::string EmblemIn(const Json& wanted) {
    constexpr int most = 99;
    constexpr size_t layers = 3;
    const Json& emblem = wanted["Emblem"];
    if (emblem.Size() == 0)
        return "[0,0,0]";
    const auto isKnown = [](const Json& layer) { return layer.As<int>() >= 0 && layer.As<int>() <= most; };
    Require(emblem.Items().size() == layers && std::ranges::all_of(emblem.Items(), isKnown), "There is no such emblem");
    return emblem.Text();
}

void Store(Transaction& transaction, int clan, const Json& wanted, std::string_view typeMember) {
    const std::string description = wanted.Get<std::string>("Description");
    const int type = wanted.Get<int>(typeMember), minRank = wanted.Get<int>("MinRank");
    Require(Texts::Length(description) <= longestDescription, "The description is too long");
    Require(type >= 0 && type <= int(ClanType::INVITE_ONLY), "There is no such type of team");
    Require(minRank >= 0 && minRank <= highestMinRank, "Nobody can have that many trophies");
    transaction.database.Run(
        "UPDATE clans SET type = ?, minRank = ?, location = ?, badge = ?, emblem = ?, "
        "description = ? WHERE id = ?",
        {type, minRank, CodeIn(wanted, "Location"), CodeIn(wanted, "Badge"), EmblemIn(wanted), description, clan});
}

void Rename(Transaction& transaction, int clan, const std::string& name) {
    RequireName(name, ClanCreateRequest::minClanNamelength, ClanCreateRequest::maxClanNamelength);
    transaction.database.Run("UPDATE clans SET name = ? WHERE id = ?", {name, clan});
}

} // namespace

void ClanSettings::Found(Transaction& transaction, Account& founder, const Json& wanted) {
    const SharedClans& rules = transaction.data.Clans;
    Require(rules.ClansEnabled && rules.CreatingClansEnabled, "No teams can be founded now");
    const int clan = std::stoi(transaction.database.Run(
        "INSERT INTO clans (name, type, minRank, location, badge, emblem, description, created) "
        "VALUES ('', 0, 0, '', '', '', '', ?) RETURNING id",
        {transaction.now.ticks})[0]);
    Rename(transaction, clan, wanted["Name"].AsText());
    Store(transaction, clan, wanted, "Type");
    Membership::Add(transaction, founder.Id, clan, rules.LeaderLevel);
    Wallet::Charge(founder, Currency::gems, rules.CreatePrice);
}

void ClanSettings::Change(Transaction& transaction, int player, const Json& wanted) {
    const Teammate changer = Membership::Of(transaction, player);
    const SharedClans& rules = transaction.data.Clans;
    Require(changer.level >= rules.SeniorLevel, "Only leaders can change the team", Refusal::Status::Forbidden);
    const std::string name = wanted["Name"].AsText();
    if (name != transaction.database.Run("SELECT name FROM clans WHERE id = ?", {changer.clan}).at(0)) {
        Require(changer.level == rules.LeaderLevel, "Only the leader can change the name", Refusal::Status::Forbidden);
        Rename(transaction, changer.clan, name);
    }
    Store(transaction, changer.clan, wanted, "ClanType");
}

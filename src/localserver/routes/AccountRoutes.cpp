#include "backend/client/Authorization.h"
#include "backend/client/GameVersion.h"
#include "engine/base/Strings.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Codes.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/clans/Membership.h"
#include "localserver/economy/OnetimeChests.h"
#include "localserver/friends/Friends.h"
#include "localserver/progress/LoginRewards.h"
#include "localserver/rooms/SharedDocument.h"
#include "localserver/routes/Routes.h"
#include "localserver/store/TextRules.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int longestSegment = 32;
constexpr int longestRaceId = 64;

const char* VersionVerdict(std::string_view clientVersion, std::string_view serverVersion) {
    const GameVersion client = GameVersion::Parse(clientVersion), server = GameVersion::Parse(serverVersion);
    if (client.release != server.release)
        return "UPDATE_REQUIRED";
    return client < server ? "UPDATE_AVAILABLE" : "UP_TO_DATE";
}

/// From another machine.
bool IsGuest(const Call& call) {
    return call.request.peerAddress != call.request.ownAddress;
}

/// Somebody on another machine has come to race with friends, and most of that opens only after the first cup. The
/// players of this machine have their first hour.
void WelcomeGuest(Call& call, Account& player) {
    OnetimeChests::SkipFirstCup(call, player);
    // Others choose theirs on the podium of the cup's first race.
    player.hidden.isNameless = true;
    // Among friends the best driver should win, not who has played here for longest.
    const Database::Row best = call.database.Run(
        "SELECT max(json_extract(kart.value, '$.Level')) FROM players, json_each(players.record, '$.Cars') AS kart");
    int& level = player.Cars.front().Level;
    level = std::max(level, ParseNumber<int>(best.at(0)).value_or(level));
}

bool IsCountry(std::string_view code) {
    return code.size() == 2 && std::ranges::all_of(code, [](char each) { return each >= 'A' && each <= 'Z'; });
}

/// Games from before 0.2.0 may not sign their login, and would take a refusal for a server that is down. They do
/// understand a record that tells them to update. No account is behind it.
std::optional<Json> TellToUpdate(Call& call, const Json& login) {
    const std::string version = login.Get<std::string>("Version");
    if (version.empty() || GameVersion::Parse(version) >= GameVersion{{0, 2}})
        return std::nullopt;
    Account nobody = call.world.newPlayer;
    // The game stores it, and shall keep the one that it has.
    nobody.UserGuid = login.Get<std::string>("UserGuid");
    if (nobody.UserGuid.empty())
        nobody.UserGuid = Codes::NewUuid();
    nobody.Token = "none";
    nobody.VersionResult = "UPDATE_REQUIRED";
    return Json::Object({{"User", nobody.Record()}, {"ServerTime", call.now.ticks}});
}

/// The GUID is the only proof. Nobody here can vouch for a platform's id, and the numeric id is public.
Json Login(Call& call) {
    const Json login = call.Body();
    // Whom the host has invited knows the secret, and signs with it.
    if (IsGuest(call) && call.request.authorization.empty()) {
        const std::optional<Json> reply = TellToUpdate(call, login);
        Require(reply.has_value(), std::string(Authorization::wrongSignature), Refusal::Status::Unauthorized);
        return *reply;
    }
    PlayerStore& players = call.world.players;
    std::string guid = login["UserGuid"].AsText();
    std::optional<int> id = players.IdOf(guid);
    if (!id) {
        Require(call.world.newAccounts.Admit(call.request.peerAddress, call.now),
                "Too many new players come from there");
        guid = Codes::NewUuid();
        id = players.Create(call.world.newPlayer, guid);
        call.Player(*id).Created = call.now;
        if (IsGuest(call))
            WelcomeGuest(call, call.Player(*id));
    }
    call.SetCaller(*id, guid, players.BeginSession(*id));
    const std::string reward = LoginRewards::Grant(call, call.Me());
    call.Me().LastLogin = call.now;
    // Who names none keeps what they have, which is "GLO" at first.
    if (const std::string country = login.Get<std::string>("Country"); IsCountry(country))
        call.Me().Country = country;
    call.Me().Version = login.Get<std::string>("Version");
    call.Me().VersionResult = VersionVerdict(call.Me().Version, call.world.version);
    call.world.scores.UpdateRecord(call.Me());
    return call.UserReply({{"LoginReward", reward},
                           {"IsNameless", call.Me().hidden.isNameless},
                           {"ServerTime", call.now.ticks},
                           {"ServerVersion", call.world.version}});
}

Json Refresh(Call& call) {
    return call.UserReply();
}

Json Profile(Call& call, int playerId) {
    Json profile = call.PublicRecord(playerId);
    const int clan = Roster::ClanOf(call.database, playerId);
    profile.Set("LastLogin", Friends::Card(call, playerId)["LastLogin"]);
    profile.Set("Clan", clan != 0 ? ClanRecords::Of(call, clan) : Json());
    return profile;
}

void SaveUserData(Call& call) {
    // It goes into rooms, and to everybody who looks at the player.
    call.Me().UserData = SharedDocument::Checked(call.Body());
}

void Rename(Call& call) {
    const std::string name = call.Body()["Username"].AsText();
    RequireName(name, 1, longestPlayerName);
    call.Me().Username = name;
    call.Me().hidden.isNameless = false;
}

void AddProgress(Call& call) {
    // A game that ended before the reply came sends its last race again, after a new login.
    const std::string id = call.Body().Get<std::string>("Race");
    Require(id.size() <= longestRaceId, "The race's id is too long");
    if (!id.empty() && std::exchange(call.Me().hidden.lastRace, id) == id)
        return;
    const Json race = call.Body()["Kart"];
    BackendCar& kart = call.Me().Kart(race["Id"].AsText());
    for (const PlayerCarStatType stat : EnumValues<PlayerCarStatType>()) {
        const std::string name = EnumName(stat);
        const int amount = race.Get<int>(name);
        Require(amount >= 0, name + " can't be negative");
        int& total = kart.Stats.CurrentStats[name];
        total += std::min(amount, INT_MAX - total);
    }
}

void ResetMessage(Call& call) {
    call.Me().AdminMessage.clear();
}

Json Delete(Call& call) {
    Membership::Leave(call, call.Me().Id);
    call.Me().isDeleted = true;
    return Json::Object();
}

Json Currency(Call& call, const std::string& name) {
    return Json::Object({{"Name", name}, {"Amount", call.Me().Balance(name)}});
}

/// A name that the game data lacks is taken, too: it counts as the usual segment, here as in the client.
Json ChangeEconomySegment(Call& call, const std::string& segment) {
    Require(segment.size() <= longestSegment, "The segment's name is too long");
    call.Me().hidden.economySegment = segment;
    return Json::Object();
}

Json ChangePurchaserSegment(Call& call, int index) {
    Require(index >= 0 && index < std::ssize(call.data.PurchaserSegmentation.SegmentationRules),
            "There is no such segment");
    call.Me().hidden.purchaserSegment = index;
    return Json::Object();
}

} // namespace

void AddAccountRoutes(RouteTable& routes) {
    routes.Post("/user/login", Login).Public();
    routes.Get("/user/profile/{player}", Profile).Public();
    routes.Get("/user/refresh", Refresh);
    routes.Post("/user/save", SaveUserData);
    routes.Post("/user/update", Rename);
    routes.Post("/user/progress", AddProgress);
    routes.Get("/user/resetmessage", ResetMessage);
    routes.Get("/user/delete", Delete);
    routes.Get("/user/currency/{name}", Currency);
    routes.Get("/user/absegment/{segment}", ChangeEconomySegment);
    routes.Get("/user/purchasersegment/{index}", ChangePurchaserSegment);
}

#include "engine/describe/Enums.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Unicode.h"
#include "localserver/routes/Routes.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int longestName = 32;

/// The GUID is the only proof. Nobody here can vouch for a platform's id, and the numeric id is public.
Json Login(Call& call) {
    const Json login = call.Body();
    PlayerStore& players = call.world.players;
    std::string guid = login["UserGuid"].AsText();
    std::optional<int> id = players.IdOf(guid);
    if (!id) {
        guid = Codes::NewUuid();
        id = players.Create(call.world.newPlayer, guid);
        call.Player(*id).Created = call.now;
    }
    call.SetCaller(*id, guid, players.BeginSession(*id));
    call.Me().LastLogin = call.now;
    call.Me().Version = login.Get<std::string>("Version");
    return call.UserReply({{"LoginReward", ""}, {"ServerTime", call.now.ticks}});
}

Json Refresh(Call& call) {
    return call.UserReply();
}

Json Profile(Call& call, int playerId) {
    return call.Player(playerId).GetPublicObject();
}

void SaveUserData(Call& call) {
    call.Me().UserData = call.Body();
    Require(call.Me().UserData.IsObject(), "The user data must be an object");
}

void Rename(Call& call) {
    const std::string name = call.Body()["Username"].AsText();
    const std::u32string characters = Texts::ToCodePoints(name);
    const auto isBlank = [](char32_t each) { return Texts::ClassOf(each) == Texts::CharacterClass::Space; };
    const auto isControl = [](char32_t each) { return each < U' '; };
    Require(!std::ranges::all_of(characters, isBlank) && std::ranges::none_of(characters, isControl) &&
                Texts::Length(name) <= longestName,
            "A name is one line of 1 to " + std::to_string(longestName) + " characters");
    call.Me().Username = name;
}

void AddProgress(Call& call) {
    const Json race = call.Body()["Kart"];
    const auto car = std::ranges::find(call.Me().Cars, race["Id"].AsText(), &BackendCar::Name);
    Require(car != call.Me().Cars.end(), "There is no such kart");
    for (const PlayerCarStatType stat : EnumValues<PlayerCarStatType>()) {
        const std::string name = EnumName(stat);
        const int amount = race.Get<int>(name);
        Require(amount >= 0, name + " can't be negative");
        int& total = car->Stats.CurrentStats[name];
        total += std::min(amount, INT_MAX - total);
    }
}

void ResetMessage(Call& call) {
    call.Me().AdminMessage.clear();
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
}

#include "localserver/WebService.h"

#include "backend/client/Authorization.h"
#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/base/PrivateFile.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "localserver/PlayerChanges.h"
#include "localserver/Refusal.h"
#include "localserver/ServerClock.h"

namespace {

constexpr std::string_view profilePath = "/user/profile/";
constexpr int internalErrorStatus = 500;

std::string ProvideSalt() {
    const auto written =
        WritePrivateFile(Authorization::SaltFile(), Codes::NewSecret(Authorization::saltLength), IfPresent::Keep);
    if (!written)
        throw std::runtime_error(written.error());
    const std::string salt = Authorization::ReadSalt();
    if (salt.size() != Authorization::saltLength)
        throw std::runtime_error(Authorization::SaltFile().string() + " holds no salt: delete it to get a new one");
    return salt;
}

/// The client knows a reply that carries its record by "User" being the first member.
Json UserReply(const User& player) {
    return Json::Object({{"User", Write(player)}});
}

} // namespace

WebService::WebService(const std::filesystem::path& dataFolder, const ServerClock& clock)
    : clock(clock), salt(ProvideSalt()), gameData(Content::ReadJson("Backend/DefaultShared.json")),
      newPlayer(Read<User>(Content::ReadJson("Backend/DefaultUser.json"))), players(dataFolder / "players.sqlite") {}

WebService::Reply WebService::Answer(const Request& request) {
    const std::lock_guard lock(mutex);
    try {
        Reply reply;
        players.InTransaction([&] { reply.body = Route(request); });
        return reply;
    } catch (const Refusal& refusal) {
        return {std::to_underlying(refusal.status), refusal.what()};
    } catch (const JsonError& error) {
        return {std::to_underlying(Refusal::Status::BadRequest), error.what()};
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{} {}: {}", request.method, request.path, error.what()));
        return {internalErrorStatus, "Server error"};
    }
}

std::string WebService::Route(const Request& request) {
    if (request.method == "POST" && request.path == "/user/login")
        return Login(request.body);
    if (request.method == "GET") {
        if (request.path == "/shared")
            return gameData.Text();
        if (request.path == "/onlinecheck")
            return "{}";
        if (request.path == "/maintenanceinfo")
            return MaintenanceInfo();
        if (request.path.starts_with(profilePath))
            return Profile(request.path.substr(profilePath.size()));
    }
    return AnswerSigned(request);
}

/// The GUID is the only proof. Nobody here can vouch for a platform's id, and the numeric id is public.
std::string WebService::Login(std::string_view body) {
    const Json login = Json::ParseOrThrow(body);
    const DateTime now = clock.Now();
    std::optional<User> player = players.FindByGuid(login["UserGuid"].AsText());
    if (!player) {
        player = players.Create(newPlayer);
        player->Created = now;
    }
    player->LastLogin = now;
    player->Version = login.Get<std::string>("Version");
    players.BeginSession(*player);
    players.Save(*player);

    Json reply = UserReply(*player);
    reply.Set("LoginReward", "");
    reply.Set("ServerTime", now.ticks);
    return reply.Text();
}

std::string WebService::Profile(std::string_view id) {
    const std::optional<int> number = ParseNumber<int>(id);
    const std::optional<User> player = number ? players.FindById(*number) : std::nullopt;
    if (!player)
        throw Refusal("There is no such player", Refusal::Status::NotFound);
    return player->GetPublicObject().Text();
}

std::string WebService::MaintenanceInfo() const {
    Json info = gameData["Settings"]["Maintenance"];
    info.Set("ForceMaintenance", gameData["Settings"]["ForceMaintenance"]);
    return info.Text();
}

std::string WebService::AnswerSigned(const Request& request) {
    const PlayerChange change = FindPlayerChange(request.method, request.path);
    if (!change)
        throw Refusal("There is no such request", Refusal::Status::NotFound);
    const Authorization sender = CheckSignature(request);
    std::optional<User> player = players.FindLoggedIn(sender.UserGuid, sender.Token);
    if (!player)
        throw Refusal("The token is unknown or old", Refusal::Status::Unauthorized);

    // A request whose reply was lost comes again with the same signature.
    if (players.NoteRequest(*player, sender.Hash)) {
        change(*player, request.body);
        players.Save(*player);
    }
    return UserReply(*player).Text();
}

Authorization WebService::CheckSignature(const Request& request) const {
    try {
        const auto sender = Read<Authorization>(Json::ParseOrThrow(request.authorization));
        if (Codes::AreEqualSecrets(sender.Hash, sender.SignatureOf(salt, request.path, request.body)))
            return sender;
    } catch (const JsonError&) {
        throw Refusal("The request isn't signed", Refusal::Status::Unauthorized);
    }
    throw Refusal("The signature is wrong", Refusal::Status::Unauthorized);
}

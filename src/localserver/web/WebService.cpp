#include "localserver/web/WebService.h"

#include "backend/client/Authorization.h"
#include "engine/base/Log.h"
#include "engine/base/PrivateFile.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"

namespace {

constexpr int internalErrorStatus = 500;
constexpr int insufficientStorageStatus = 507;
constexpr std::string_view guidMark = "\x01";
constexpr std::string_view tokenMark = "\x02";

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

std::string Replaced(std::string text, std::string_view old, std::string_view fresh) {
    for (size_t at = text.find(old); at != std::string::npos; at = text.find(old, at + fresh.size()))
        text.replace(at, old.size(), fresh);
    return text;
}

/// A kept reply must not bring GUID and token into the database. The resend carries both, and JSON has neither mark.
std::string WithoutSecrets(const std::string& reply, const Authorization& sender) {
    return Replaced(Replaced(reply, sender.UserGuid, guidMark), sender.Token, tokenMark);
}

std::string WithSecrets(const std::string& reply, const Authorization& sender) {
    return Replaced(Replaced(reply, guidMark, sender.UserGuid), tokenMark, sender.Token);
}

} // namespace

WebService::WebService(ServerWorld& world, RouteTable routes)
    : world(world), routes(std::move(routes)), salt(ProvideSalt()) {}

WebReply WebService::Answer(const WebRequest& request) {
    try {
        const RouteTable::Match match = routes.Find(request.method, request.path);
        // A public request needs no signature, but a login with a wrong one must not leave an account that nobody can
        // use.
        if (match.route->isPublic && !request.authorization.empty())
            CheckSignature(request);
        WebReply reply;
        Call call(world, request);
        call.Commit([&] {
            reply.body = match.route->isPublic ? match.route->answer(call, match.arguments) : AnswerSigned(call, match);
        });
        return reply;
    } catch (const Refusal& refusal) {
        return {std::to_underlying(refusal.status), refusal.what()};
    } catch (const JsonError& error) {
        return {std::to_underlying(Refusal::Status::BadRequest), error.what()};
    } catch (const DiskFull& error) {
        Log::Error(error.what());
        return {insufficientStorageStatus, "The server's disk is full"};
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{} {}: {}", request.method, request.path, error.what()));
        return {internalErrorStatus, "Server error"};
    }
}

std::string WebService::AnswerSigned(Call& call, const RouteTable::Match& match) {
    const Authorization sender = CheckSignature(call.request);
    const std::optional<int> id = world.players.IdOfLoggedIn(sender.UserGuid, sender.Token);
    // The resend of a deletion has succeeded, though nobody is left to ask for it.
    if (!id && call.request.path == "/user/delete" && !world.players.IdOf(sender.UserGuid))
        return "{}";
    Require(id.has_value(), "The token is unknown or old", Refusal::Status::Unauthorized);
    call.SetCaller(*id, sender.UserGuid, sender.Token);

    if (match.route->isReadOnly)
        return match.route->answer(call, match.arguments);
    // A request whose reply was lost comes again with the same signature.
    if (const std::optional<std::string> earlier = world.players.EarlierReply(*id, sender.Hash))
        return earlier->empty() ? call.UserReply().Text() : WithSecrets(*earlier, sender);
    const std::string reply = match.route->answer(call, match.arguments);
    world.players.KeepReply(*id, sender.Hash, WithoutSecrets(reply, sender));
    return reply;
}

Authorization WebService::CheckSignature(const WebRequest& request) const {
    try {
        const auto sender = Read<Authorization>(Json::ParseOrThrow(request.authorization));
        if (Codes::AreEqualSecrets(sender.Hash, sender.SignatureOf(salt, request.path, request.body)))
            return sender;
    } catch (const JsonError&) {
        throw Refusal("The request isn't signed", Refusal::Status::Unauthorized);
    }
    throw Refusal(std::string(Authorization::wrongSignature), Refusal::Status::Unauthorized);
}

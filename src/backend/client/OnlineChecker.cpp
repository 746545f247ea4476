#include "backend/client/OnlineChecker.h"

#include "backend/client/Backend.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "services/platform/InternetProbe.h"
#include "services/platform/Services.h"

namespace {

/// A server that says no to one call is there for the next. A refused login is another matter.
bool IsRefusal(const HttpRequest& request) {
    constexpr int unauthorized = 401;
    return request.ResponseCode >= 400 && request.ResponseCode < 500 && request.ResponseCode != unauthorized;
}

} // namespace

void OnlineChecker::Describe(Description<OnlineChecker>& d) {
    d.Field("checkIntervalOnline", &OnlineChecker::checkIntervalOnline);
    d.Field("checkIntervalOffline", &OnlineChecker::checkIntervalOffline);
}

void OnlineChecker::OnAwake() {
    Backend::OnResponse.Add(this, &OnlineChecker::OnResponse);
    // Everybody asks again by then.
    Backend::OnLogin.Add(this, [this](bool) { hasMissedReply = false; });
}

void OnlineChecker::OnResponse(HttpRequest& request) {
    using enum BackendResponseType;
    checkTimer = 0;
    if (request.IsSuccess()) {
        backendResponse = ResponseSuccess;
    } else if (request.IsNetworkError) {
        latestNetworkError = request.shared_from_this();
        backendResponse = NoResponse;
        hasMissedReply |= !request.IsResendPending;
    } else {
        latestBackendError = request.shared_from_this();
        backendResponse = ResponseFailure;
    }
    if (!IsRefusal(request))
        isBackendConnected = backendResponse == ResponseSuccess;
    isBackendAvailable = backendResponse != NoResponse;
}

void OnlineChecker::OnFrame() {
    if (!LevelManager::Instance()->IsMainMenuOrStartup() || Backend::Instance()->IsRequesting ||
        !Backend::HasLoggedIn())
        return;
    if (isBackendConnected && std::exchange(hasMissedReply, false))
        return CatchUp();
    checkTimer += Time::Delta();
    if (checkTimer < (isBackendConnected ? checkIntervalOnline : checkIntervalOffline))
        return;
    CheckBackendConnection();
    if (!isBackendConnected && !probe.Running())
        BeginCheckGoogleServerConnection();
}

void OnlineChecker::CheckBackendConnection() {
    backendResponse = BackendResponseType::NoResponse;
    Backend::Instance()->OnlineCheck({});
}

/// Whoever asks for something at the login may have asked in vain, and the record may be old.
void OnlineChecker::CatchUp() {
    Backend::Instance()->RefreshUser([](const HttpRequest& reply) {
        if (reply.IsSuccess())
            Backend::OnLogin.Raise(true);
    });
}

void OnlineChecker::BeginCheckGoogleServerConnection() {
    probe.Stop();
    probe = Start(ProbeInternet());
}

Routine OnlineChecker::ProbeInternet() {
    constexpr float budget = 10;
    // The answer may come after this routine has ended.
    const auto isAnswered = std::make_shared<bool>(false);
    Services::internetProbe->Ping([isAnswered] { *isAnswered = true; });
    for (float left = budget; left > 0 && !*isAnswered; left -= Time::Delta())
        co_await NextFrame();

    isGoogleOnline = *isAnswered;
    if (isGoogleOnline)
        Log::Info("Google server connection available!");
    else
        Log::Warning("Google server connection NOT available!");
}

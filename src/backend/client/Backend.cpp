/*
 * Sends the game's calls to the backend over HTTP and decides what follows when an attempt ends.
 * `Request` fills in the headers, signs what isn't public and starts the request; its completion
 * goes to `OnAttemptComplete`, then to the caller's callback. `OnAttemptComplete` notes which
 * server answered, raises the events, and either has the same request started again after a pause
 * or hands a success on. `lastTimestamp` and `lastSignatures` keep the signatures of separate
 * calls apart. Without a server a call ends at once with an error.
 */
#include "backend/client/Backend.h"

#include "backend/client/Authorization.h"
#include "backend/client/HttpHelper.h"
#include "backend/client/ServerAccounts.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "net/servers/Hosts.h"
#include "net/transport/NetUtils.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "services/platform/TrackingPermission.h"

// Sending, signing and resending. The player's record is in BackendUserRecord.cpp, the calls in BackendEndpoints.cpp.

namespace {

constexpr float secondsBeforeResend = 0.5f, secondsBeforeLateResend = 2;
constexpr float secondsBeforeNewLookUp = 1;
constexpr std::string_view omitAuthHeadersRequests[] = {"/onlinecheck", "/shared", "/servers", "/event",
                                                        "/user/profile"};

// Matches by prefix, so `/user/profile/7` goes unsigned as well as `/user/profile`.
bool IsPublic(std::string_view path) {
    return std::ranges::any_of(omitAuthHeadersRequests,
                               [&](std::string_view start) { return path.starts_with(start); });
}

std::string_view LastSegment(std::string_view path) {
    if (path.ends_with('/'))
        path.remove_suffix(1);
    return path.substr(path.rfind('/') + 1);
}

/// Takes the place of a request when there is no server: playing without one is no error.
class UnsentRequest : public HttpRequest {
    void Request() override {
        State = HttpRequestState::ERROR;
        IsNetworkError = true;
        ErrorMessage = "No server is set";
        OnComplete();
    }
};

// The caller's own callback goes in, not the wrapper that `Request` makes, so `OnAttemptComplete`
// never sees this failure and nothing is resent.
void FailQuietly(BackendRequest call) {
    const auto request = std::make_shared<UnsentRequest>();
    request->Uri = std::move(call.path);
    request->Callback = std::move(call.callback);
    request->StartRequest();
}

} // namespace

void Backend::OnAwake() {
    if (!AdvertisingId)
        RequestAdvertisingId();
    // Loading comes before the token is cleared, or the stored record could bring the old token
    // back.
    Load();
    User()->Token.clear();
    if (!OverrideUserGuid.empty())
        Log::Error("WARNING! Override User GUID in use: " + Masked(OverrideUserGuid));
    if (!OverrideSocialId.empty())
        Log::Error("WARNING! Override Social ID in use: " + Masked(OverrideSocialId));
    if (HasServer())
        ResolveBackendIp();
}

void Backend::Describe(Description<Backend>& d) {
    d.Field("serverType", &Backend::serverType);
    d.Field("OverrideUserGuid", &Backend::OverrideUserGuid);
    d.Field("OverrideSocialId", &Backend::OverrideSocialId);
}

void Backend::RequestAdvertisingId() {
    Log::Info("Requesting advertising ID async...");
    const std::optional<TrackingPermission::Advertising> answer = Services::trackingPermission->PlatformAdvertisingId();
    Log::Info(answer ? "Advertising ID is available on platform!" : "Advertising ID is NOT available on platform!");
    if (answer)
        HandleAdId(answer->id, answer->trackingEnabled, answer->error);
}

void Backend::HandleAdId(const std::string& advertisingId, bool trackingEnabled, const std::string& error) {
    if (trackingEnabled) {
        AdvertisingId = advertisingId;
        Log::Info("Tracking is enabled. Stored advertising id: " + advertisingId);
    } else {
        Log::Info("Tracking is NOT enabled so advertising ID was not stored.");
    }
    if (!error.empty())
        Log::Error("Advertising ID fetch error: " + error);
    if (!AdvertisingId || AdvertisingId->empty()) {
        AdvertisingId = AppTrackingManager::GetIdentifierForAdvertising();
        Log::Info("Advertising ID (IDFA): " + AdvertisingId.value_or(""));
    }
}

std::string Backend::SocialId() const {
    if (!OverrideSocialId.empty())
        return OverrideSocialId;
    const std::string id = Services::signIn->UserId();
    return id.starts_with("Unavailable") || id.starts_with("Unknown") ? "" : id;
}

// Nine characters are the least that show their last four: `abcdefghi` gives `...fghi`, eight give
// just `...`. An empty secret stays empty, so the log tells a missing id from a hidden one.
std::string Backend::Masked(std::string_view secret) {
    constexpr size_t shown = 4;
    if (secret.empty())
        return {};
    return fmt::format("...{}", secret.size() > 2 * shown ? secret.substr(secret.size() - shown) : "");
}

bool Backend::HasServer() const {
    return !Hosts::BackendHost(serverType).empty();
}

std::string Backend::BaseUrl() const {
    return fmt::format("http://{}:{}", cachedAddress.empty() ? Hosts::BackendHost(serverType) : cachedAddress,
                       Hosts::BackendPort);
}

// A failed lookup starts `ResolveLater`, which calls this again after a second, and so on until an
// address comes. Until then `BaseUrl` uses the host's name.
void Backend::ResolveBackendIp() {
    NetUtils::DnsLookup(Hosts::BackendHost(serverType),
                        [self = Ref<Backend>(this)](std::optional<std::string> address) {
                            if (self && address)
                                self->cachedAddress = *address;
                            else if (self)
                                self->Start(self->ResolveLater());
                        });
}

Routine Backend::ResolveLater() {
    co_await Seconds(secondsBeforeNewLookUp);
    ResolveBackendIp();
}

void Backend::Request(std::string path, HttpCallback callback, std::optional<std::string> body, Headers headers) {
    Request({std::move(path), std::move(callback), std::move(body), std::move(headers)});
}

void Backend::RequestWithJson(std::string path, HttpCallback callback, const Json& body, Headers headers) {
    Request(std::move(path), std::move(callback), body.Text(), std::move(headers));
}

void Backend::Request(BackendRequest call) {
    if (!HasServer())
        return FailQuietly(std::move(call));

    call.headers.SetIfMissing("content-type", "application/json");
    call.headers.SetIfMissing("cache-control", "private");
    // A login needs no signature, but a server that gets a wrong one then makes no account.
    const bool canSign = HasLoggedIn() || (call.path == "/user/login" && !Authorization::ReadSalt().empty());
    // The path and body signed here must be the very ones sent below. A missing body is signed
    // like an empty one.
    if (canSign && !IsPublic(call.path))
        call.headers.Set("authorization", GetAuthHeader(call.path, call.body.value_or("")).Text());

    // Order matters: `OnAttemptComplete` sets `IsResendPending`, which callbacks such as that of
    // `CountedBy` read. The callback runs after each attempt, not once per call.
    const auto complete = [self = Ref<Backend>(this), callback = std::move(call.callback)](HttpRequest& request) {
        if (self)
            self->OnAttemptComplete(request);
        if (callback)
            callback(request);
    };
    const std::optional<Bytes> body = call.body.transform(ToBytes);
    const std::shared_ptr<HttpRequest> request =
        HttpHelper::CreateWebRequest(BaseUrl() + call.path, complete, body, std::move(call.headers));
    request->IsEarned = call.isEarned;
    request->StartRequest();
    IsRequesting = true;
}

/// The server does it once, however often the same request comes.
void Backend::RequestEarned(std::string path, HttpCallback callback) {
    // `isEarned` lets a call go on past `maxResends` while the network fails, and `rewardsOwed`
    // stays raised all that time.
    Request(
        {.path = std::move(path), .callback = CountedBy(&Backend::rewardsOwed, std::move(callback)), .isEarned = true});
}

// Counts up at once, and down when an attempt ends with no resend to follow. A call that fails
// twice and then succeeds runs the callback three times but lowers the counter once.
HttpCallback Backend::CountedBy(int Backend::* counter, HttpCallback callback) {
    ++(this->*counter);
    return [self = Ref(this), counter, callback = std::move(callback)](HttpRequest& request) {
        if (self && !request.IsResendPending)
            --((*self).*counter);
        if (callback)
            callback(request);
    };
}

Json Backend::GetAuthHeader(std::string_view path, std::string_view body) {
    // Read each time: the server may have made it only after this program began.
    const std::string salt = Authorization::ReadSalt();
    if (salt.empty())
        Log::Error("Requests can't be signed: there is no salt in " + Authorization::SaltFile().string());
    // `lastTimestamp` is the floor, so the time never runs backwards. Three equal calls in second
    // 100 are dated 100, 101 and 102: the second finds its signature in the list, and the third
    // starts from 101 and finds its own again.
    Authorization header{UserGuid(), SocialId(), User()->Token,
                         std::max(int64_t(NetUtils::TimestampSeconds()), lastTimestamp)};
    // The server takes a signature that it knows for a resend, so the same call made again is dated a second later.
    if (std::ranges::count(lastSignatures, header.SignatureOf(salt, path, body)) > 0)
        ++header.Timestamp;
    if (std::exchange(lastTimestamp, header.Timestamp) != header.Timestamp)
        lastSignatures.clear();
    header.Hash = lastSignatures.emplace_back(header.SignatureOf(salt, path, body));
    return Write(header);
}

void Backend::OnAttemptComplete(HttpRequest& request) {
    const bool isUnauthorized = request.ResponseCode == 401;
    const bool isBanned = request.Response() == "BANNED";
    IsRequesting = false;
    tookOverRecord = false;
    // `RetryCount` is 0 at the first attempt, so an ordinary call gets up to three resends, four
    // attempts in all. An earned one goes on without limit, but just while the network is at
    // fault.
    const bool mayBeSentAgain = request.RetryCount < maxResends || (request.IsEarned && request.IsNetworkError);
    request.IsResendPending = !IsResponseSuccess(request) && !isUnauthorized && !isBanned && mayBeSentAgain;
    // This comes before the record in the reply is handled: switching accounts loads another
    // record, which would otherwise replace the one just received.
    NoteServer(request);
    OnResponse.Raise(request);

    if (isUnauthorized) {
        CheckUnauthorized(request);
    } else if (isBanned) {
        OnBanned.Raise();
    } else if (request.IsResendPending) {
        ++request.RetryCount;
        Start(ResendLater(request.shared_from_this()));
    } else if (request.IsSuccess()) {
        Guarded("HandleHttpSuccessResponse", [&] { HandleHttpSuccessResponse(request); });
    }
}

void Backend::NoteServer(const HttpRequest& request) {
    const std::string id(request.ResponseHeaders.Get(ServerAccounts::idHeader));
    // No answer at all, or an error without the id header, doesn't tell which server is there. A
    // success without the header does count, with an empty id.
    if (request.ResponseCode == 0 || (id.empty() && !request.IsSuccess()))
        return;
    isServerKnown = true;
    if (ServerAccounts::Select(Hosts::BackendHost(serverType), id))
        TakeOverAccount();
}

void Backend::TellWhetherServerIsSame(bool isSame) {
    if (ServerAccounts::TellWhetherSame(isSame))
        TakeOverAccount();
}

// The cached replies belong to the account left behind. The event comes last, so its listeners
// find the new record and an empty cache.
void Backend::TakeOverAccount() {
    Load();
    ResponseCache.clear();
    OnAccountSwitched.Raise();
}

Routine Backend::ResendLater(std::shared_ptr<HttpRequest> request) {
    // Resends 1 to 3 wait half a second; from the fourth on, which only earned calls reach, it is
    // two seconds. The same object is started again, with the signature it already has, so the
    // server can tell a resend.
    co_await Seconds(request->RetryCount > maxResends ? secondsBeforeLateResend : secondsBeforeResend);
    request->StartRequest();
}

void Backend::CheckUnauthorized(const HttpRequest& request) {
    // A login ends the old token before its reply has brought the new one, if it ever comes.
    if (IsLoggingIn || HasLoginFailed)
        return;
    int code = 100;
    std::string token;
    try {
        token = Json::ParseOrThrow(request.RequestHeaders.Get("authorization")).Get<std::string>("Token");
        if (token.empty()) {
            Log::Error("Token should not be empty for unauthorized request!");
            code = 102;
        }
    } catch (const JsonError& error) {
        Log::Error(fmt::format("Could not parse token from authorization header: {}", error.what()));
        code = 101;
    }
    // A late refusal of an older token says nothing about the current one, and of several calls
    // refused with the same token the first alone raises the event.
    if (token != User()->Token || token == lastUnauthorizedToken)
        return;
    lastUnauthorizedToken = token;
    // Set before the event, so that listeners can read it. For a readable token and a path ending
    // in `/open/7` they get "100 / 7".
    Authorization::isSaltWrong = request.Response() == Authorization::wrongSignature;
    OnUnauthorized.Raise(fmt::format("{} / {}", code, LastSegment(request.Path())));
}

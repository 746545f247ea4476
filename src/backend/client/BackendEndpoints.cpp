#include "backend/client/Backend.h"

#include "backend/client/Authorization.h"
#include "backend/client/GameVersion.h"
#include "backend/client/ServerAccounts.h"
#include "backend/player/User.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "net/game/SyncedTimeHelper.h"
#include "social/profile/DriverName.h"
#include "ui/menu/MenuPlace.h"
#include "ui/popups/PopupManager.h"

// The calls of the backend client: each builds a path, and some a body.

std::string Backend::CurrentCar() {
    return KartManager::Instance()->GetSelectedKart()->kartID;
}

/// Until the server has said who it is, the stored GUID may be another's.
void Backend::LoginOnceServerIsKnown(HttpCallback callback) {
    IsLoggingIn = true;
    OnlineCheck([self = Ref<Backend>(this), callback = std::move(callback)](HttpRequest& request) {
        if (!self)
            return;
        self->IsLoggingIn = request.IsResendPending;
        if (request.IsSuccess())
            self->Login(callback);
        else if (callback)
            callback(request);
    });
}

void Backend::Login(HttpCallback callback) {
    if (HasServer() && !isServerKnown)
        return LoginOnceServerIsKnown(std::move(callback));
    if (ServerAccounts::IsUnsure())
        return Log::Info("No login before the player has told whose server this is");
    Log::Info("Logging in to backend...");
    const Json body = Json::Object({{"Id", User()->Id},
                                    {"UserGuid", UserGuid()},
                                    {"Version", Device::AppVersion()},
                                    {"Country", Country},
                                    {"GoogleId", SocialId()},
                                    {"AdvertisingId", AdvertisingId ? Json(*AdvertisingId) : Json()}});
    Json shown = body;
    shown.Set("UserGuid", Masked(UserGuid()));
    shown.Set("GoogleId", Masked(SocialId()));
    Log::Info("Login with " + shown.Text(Json::Layout::Indented));

    const auto complete = [self = Ref<Backend>(this), callback = std::move(callback)](HttpRequest& request) {
        if (self)
            self->Guarded("OnLoginComplete", [&] { self->OnLoginComplete(request); });
        if (callback)
            callback(request);
    };
    RequestWithJson("/user/login", complete, body);
    IsLoggingIn = true;
}

void Backend::OnLoginComplete(const HttpRequest& request) {
    IsLoggingIn = request.IsResendPending;
    HasLoginFailed = request.IsError() && !IsLoggingIn;
    if (request.Response() == Authorization::wrongSignature) {
        Authorization::isSaltWrong = true;
        OnUnauthorized.Raise("100 / login");
    }
    if (!request.IsSuccess() || !tookOverRecord || !HasLoggedIn())
        return;
    const Json& reply = *request.ResponseJsonObject();
    // Hosts from before 0.2.0 tell a name, but no version.
    IsServerOutdated = !request.ResponseHeaders.Get(ServerAccounts::idHeader).empty() &&
                       GameVersion::Parse(reply.Get<std::string>("ServerVersion")).release <
                           GameVersion::Parse(Device::AppVersion()).release;
    LoginRewardHelper::SetReceivedLoginReward(reply.Get<std::string>("LoginReward"));
    DriverName::isWanted = reply.Get<bool>("IsNameless");
    SyncedTimeHelper::Initialize(reply.Get<int64_t>("ServerTime"));
    OnLogin.Raise(true);
}

void Backend::GetShared(HttpCallback callback) {
    Request("/shared", std::move(callback), {}, {{"cache-control", "private,max-age=0"}});
}

void Backend::GetServers(HttpCallback callback) {
    Request("/servers", std::move(callback), {}, {{"version", Device::AppVersion()}});
}

void Backend::GetServers(const std::string& region, HttpCallback callback) {
    Request("/servers/region/" + region, std::move(callback), {}, {{"version", Device::AppVersion()}});
}

void Backend::GetEventInfo(HttpCallback callback) {
    Request("/event/", std::move(callback));
}

void Backend::OnlineCheck(HttpCallback callback) {
    Request("/onlinecheck", std::move(callback));
}

void Backend::GetMaintenanceStatus(HttpCallback callback) {
    Request("/maintenanceinfo", std::move(callback));
}

void Backend::RequestSave(std::string path, HttpCallback callback, std::optional<std::string> body) {
    const auto complete = [self = Ref<Backend>(this), callback = std::move(callback)](HttpRequest& request) {
        if (self && !request.IsResendPending)
            self->hasSaveFailed = request.IsNetworkError;
        if (callback)
            callback(request);
    };
    Request(std::move(path), CountedBy(&Backend::savesUnderWay, complete), std::move(body));
}

void Backend::RefreshUser(HttpCallback callback) {
    Request("/user/refresh", std::move(callback));
}

void Backend::SaveUserData(const Json& userData, HttpCallback callback) {
    RequestSave("/user/save", std::move(callback), userData.Text());
}

void Backend::UpdateUsername(const std::string& newUsername, HttpCallback callback) {
    RequestWithJson("/user/update", std::move(callback), Json::Object({{"Username", newUsername}}));
}

void Backend::PostProgress(const Json& progress, HttpCallback callback) {
    RequestSave("/user/progress", std::move(callback), progress.Text());
}

void Backend::DeleteUser(HttpCallback callback) {
    Request("/user/delete", std::move(callback));
}

void Backend::UserProfile(int userID, HttpCallback callback) {
    Request("/user/profile/" + std::to_string(userID), std::move(callback));
}

void Backend::ResetAdminMessage(HttpCallback callback) {
    Request("/user/resetmessage", std::move(callback));
}

void Backend::GetCurrency(const std::string& currency, HttpCallback callback) {
    Request("/user/currency/" + currency, std::move(callback));
}

void Backend::GetLastSeasonReset(HttpCallback callback) {
    Request("/user/season/lastreset/", std::move(callback));
}

void Backend::GetLastSeason(HttpCallback callback) {
    Request("/user/season/previous/", std::move(callback));
}

/// The name comes from the remote configuration, and must not be able to lead to another path.
void Backend::ChangeABSegment(const std::string& segmentName, HttpCallback callback) {
    Request("/user/absegment/" + Codes::PercentEncode(segmentName, "-_"), std::move(callback));
}

void Backend::ChangePurchaserSegment(int segmentIndex, HttpCallback callback) {
    Request(fmt::format("/user/purchasersegment/{}", segmentIndex), std::move(callback));
}

void Backend::CreatePartRequest(const std::string& partId, HttpCallback callback) {
    Request("/user/partrequest/" + partId, std::move(callback));
}

void Backend::ProgressQuests(const QuestRequest& request, HttpCallback callback) {
    RequestWithJson("/user/quest", std::move(callback), Write(request));
}

void Backend::ClaimMainQuest(HttpCallback callback) {
    Request("/user/quest/claim/main/" + CurrentCar(), std::move(callback));
}

void Backend::ClaimSponsorQuest(HttpCallback callback) {
    Request("/user/quest/claim/sponsor/" + CurrentCar(), std::move(callback));
}

void Backend::ClaimQuest(int slotIndex, HttpCallback callback) {
    Request(fmt::format("/user/quest/claim/{}/{}", slotIndex, CurrentCar()), std::move(callback));
}

void Backend::ClaimZestPassQuest(int slotIndex, HttpCallback callback) {
    Request(fmt::format("/user/quest/claim/zestpass/{}/{}", slotIndex, CurrentCar()), std::move(callback));
}

void Backend::RefreshQuests(HttpCallback callback) {
    Request("/user/quest/refresh", std::move(callback));
}

void Backend::RerollQuest(int index, HttpCallback callback) {
    RequestEarned(fmt::format("/user/quest/reroll/{}", index), std::move(callback));
}

void Backend::SkipQuestTimer(int slotIndex, HttpCallback callback) {
    RequestEarned(fmt::format("/user/quest/skiptimer/{}/", slotIndex), std::move(callback));
}

HttpCallback Backend::WithPopup(HttpCallback callback, std::string errorMessage, std::optional<std::string> text,
                                std::optional<std::string> title) {
    const auto showError = [errorMessage = std::move(errorMessage)](const HttpRequest&) {
        PopupManager::Instance()->ErrorPopup(errorMessage);
    };
    const auto complete = [callback = std::move(callback)](HttpRequest& request) {
        if (request.IsError() && !request.IsResendPending)
            Log::Error(request.Response());
        if (callback)
            callback(request);
    };
    return WithPopup(complete, showError, std::move(text), std::move(title));
}

HttpCallback Backend::WithPopup(HttpCallback callback, HttpCallback showError, std::optional<std::string> text,
                                std::optional<std::string> title) {
    PopupManager::Instance()->WaitingPopup(text.value_or(Texts::Of("WAITINGPOPUP_SERVER_BUSY")),
                                           title.value_or(Texts::Of("LOADINGSCREEN_INDICATOR_LOADING")));
    return [=, place = MenuPlace()](HttpRequest& request) {
        if (!request.IsResendPending) {
            PopupManager& popups = *PopupManager::Instance();
            // Nobody could close it with a mouse. Who has done so with a key may have opened another since.
            popups.EndWaiting();
            if (request.IsError() && !place.IsLeft() && !popups.IsPopupActive())
                showError(request);
        }
        if (callback)
            callback(request);
    };
}

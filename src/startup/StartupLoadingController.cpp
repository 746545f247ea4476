#include "startup/StartupLoadingController.h"

#include "backend/client/Authorization.h"
#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/client/ServerAccounts.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "net/transport/NetUtils.h"
#include "progression/pass/ZestPassManager.h"
#include "services/consent/ConsentPopupHelper.h"
#include "services/store/Purchaser.h"
#include "startup/Startup.h"
#include "startup/StartupPopups.h"
#include "startup/assets/AssetDownloadPopup.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "startup/guards/EulaUtility.h"
#include "startup/guards/IntegrityCheck.h"
#include "startup/guards/SaveWarning.h"

// The online check and its popups. What follows a good check is in StartupLoadingControllerSessions.cpp.

namespace {

/// A login under way is about to replace the token.
bool IsLoginSettled() {
    const Backend& backend = *Backend::Instance();
    return Backend::HasLoggedIn() && !backend.IsLoggingIn && !backend.HasLoginFailed;
}

bool IsShopPending() {
    return !Purchaser::Instance() || !Purchaser::Instance()->HasAttemptedInitialization();
}

/// The keys of a title and a text.
std::pair<std::string_view, std::string_view> WordsFor(StartupError error) {
    const bool isSilent = error == StartupError::NoInternet || error == StartupError::BackendConnectionError;
    const bool isGuest = !Authorization::givenSalt.empty();
    const HttpRequest* refused = OnlineChecker::LatestBackendError();
    if (isSilent && isGuest)
        return {"CONNECTION_ERROR", "CONNECTION_ERROR_FRIEND_DESC"};
    if (error == StartupError::NoInternet)
        return {"CONNECTION_ERROR", "CONNECTION_ERROR_DESC"};
    if (!isSilent && !Backend::HasLoggedIn() && refused && SaveWarning::IsServerFull(*refused))
        return SaveWarning::Words(true);
    return {"LOGIN_ERROR", "LOGIN_ERROR_DESC"};
}

} // namespace

void StartupLoadingController::Describe(Description<StartupLoadingController>& d) {
    d.Field("requireOnlineCheck", &StartupLoadingController::requireOnlineCheck);
    d.Field("requireSocialCheck", &StartupLoadingController::requireSocialCheck);
    d.Field("requireMaintenanceCheck", &StartupLoadingController::requireMaintenanceCheck);
    d.Field("onlineCheckInterval", &StartupLoadingController::onlineCheckInterval);
    d.Field("onlineCheckTimeout", &StartupLoadingController::onlineCheckTimeout);
    d.Field("maxRequestRetries", &StartupLoadingController::maxRequestRetries);
    d.Field("expectedDeeplinkKey", &StartupLoadingController::expectedDeeplinkKey);
    d.Method("BeginOnlineCheck", &StartupLoadingController::BeginOnlineCheck);
}

void StartupLoadingController::OnStart() {
    Time::scale = 1;
    PopupManager::Instance()->DestroyPopups();
    wasFirstSessionOnStartup = Startup::IsFirstSession();
    wasSharedLoadedOnStartup = Shared::Instance()->IsSharedUpdated;

    Shared::OnSharedUpdated.Add(this, &StartupLoadingController::OnSharedUpdated);
    Startup::SocialLoginAuthenticationFinished.Add(this, &StartupLoadingController::SocialLoginAuthenticationFinished);
    Startup::SocialLoginAuthenticationFailed.Add(this, &StartupLoadingController::SocialLoginAuthenticationFailed);
    AssetDownloadPopup::OnDownloadOnDemandFTUE.Add(this, &StartupLoadingController::OfferDriverChoice);
    CharacterSelectionPopupHelper::DriverChosen.Add(this, &StartupLoadingController::HandleLoadingFirstSessionScene);
    ReadDeepLinks();

    if (AccountDeleteHelper::CheckDeletedAccount())
        return;
    if (requireOnlineCheck)
        BeginOnlineCheck();
    else
        LoadFirstScene();
}

void StartupLoadingController::BeginOnlineCheck() {
    isShowingMaintenance = false;
    check.Stop();
    countdown.Stop();
    check = Start(OnlineCheck());
}

void StartupLoadingController::RestartOnlineCheck(bool refreshShared) {
    constexpr double secondsBetweenRefreshes = 30;
    BeginOnlineCheck();
    Shared& shared = *Shared::Instance();
    const bool isStale = std::abs((Time::UtcNow() - shared.LastSharedUpdate).TotalSeconds()) > secondsBetweenRefreshes;
    if (!shared.IsSharedUpdated || (refreshShared && isStale))
        shared.UpdateShared(true, refreshShared);
}

Routine StartupLoadingController::OnlineCheck() {
    int requestRetriesLeft = maxRequestRetries;
    bool hasTimedOut = false;
    for (float waitTime = 0; !ShowVerdict(); waitTime += onlineCheckInterval) {
        if (IsReadyToStart()) {
            if (hasTimedOut)
                PopupManager::Instance()->ClosePopup();
            co_return StartGame();
        }
        // What is missing may still come while the player reads.
        if (!hasTimedOut && waitTime >= onlineCheckTimeout && requestRetriesLeft-- == 0) {
            hasTimedOut = true;
            ShowTimeout();
        }
        co_await Seconds(onlineCheckInterval);
    }
}

bool StartupLoadingController::ShowVerdict() {
    IntegrityCheck& integrity = *IntegrityCheck::Instance();
    if (integrity.IsBanned())
        return true;
    if (ServerAccounts::IsUnsure()) {
        AskWhoInvited();
        return true;
    }
    isUpdateRequired = IsLoginSettled() && Shared::Instance()->IsSharedUpdated && IntegrityCheck::IsUpdateRequired();
    if (isUpdateRequired) {
        Log::Info("Update is required for version: " + User::Me()->Version);
        integrity.ShowUpdatePopup(true);
        return true;
    }
    const SharedSettings& settings = Shared::sharedData().Settings;
    const bool isScheduled = settings.Maintenance.IsOngoing();
    if (!requireMaintenanceCheck || !(isScheduled || settings.ForceMaintenance))
        return false;
    ShowMaintenancePopup(isScheduled);
    return true;
}

bool StartupLoadingController::IsReadyToStart() const {
    return IsLoginSettled() && OnlineChecker::IsBackendConnected() && ZestPassManager::Instance()->IsInitialized() &&
           !IsShopPending() && !IsSocialLoginPending();
}

bool StartupLoadingController::IsSocialLoginPending() const {
    const bool isCandidate = Startup::HasUsedSocialLogin() && !Backend::Instance()->SocialId().empty();
    return isCandidate && !HasPlayerAuthenticatedWithValidSocialId() && requireSocialCheck &&
           !hasSocialLoginAuthenticationFailed && !wasSharedLoadedOnStartup;
}

void StartupLoadingController::AskWhoInvited() {
    PopupManager::Instance()->OpenPopup("MovedServerPopup", {}, [self = Ref(this)](bool isSameFriend) {
        Backend::Instance()->TellWhetherServerIsSame(isSameFriend);
        Startup::Instance()->Login();
        self->RestartOnlineCheck(false);
    });
}

void StartupLoadingController::ShowTimeout() {
    using enum StartupError;
    const bool hasInternet = OnlineChecker::IsGoogleOnline();
    std::vector<StartupError> errors;
    if (OnlineChecker::IsBackendConnected()) {
        const std::pair<bool, StartupError> causes[] = {
            {!ZestPassManager::Instance()->IsInitialized(), WaitingOnZestPassManager},
            {!IsLoginSettled(), WaitingOnBackendLogin},
            {IsSocialLoginPending(), WaitingSocialAuth},
            {IsShopPending(), WaitingShopInitialization},
            {!hasInternet, NoInternet}};
        for (const auto& [holds, error] : causes)
            if (holds)
                errors.push_back(error);
    } else {
        Log::Error("Error! Timeout: No access to backend!");
        if (OnlineChecker::BackendResponse() == BackendResponseType::ResponseFailure)
            errors = {LoginError};
        else
            errors = {hasInternet ? BackendConnectionError : NoInternet};
    }

    const auto [title, text] = WordsFor(OnlineChecker::IsBackendConnected() ? LoginError : errors.front());
    StartupPopups::ShowErrorPopup(
        Texts::Of(title), Texts::Of(text), [self = Ref(this)](bool) { self->RestartOnlineCheck(false); }, errors);
}

void StartupLoadingController::ShowMaintenancePopup(bool isScheduledMaintenance) {
    isShowingMaintenance = true;
    // Only fresh game data can tell that it is over.
    const auto retry = [self = Ref(this)](bool) { self->RestartOnlineCheck(true); };
    const Ref<PopupController> popup =
        StartupPopups::ShowErrorPopup(Texts::Of("MAINTENANCE_ERROR"), MaintenanceText(), retry);
    if (isScheduledMaintenance)
        countdown = Start(CountMaintenanceDown(popup));
}

std::string StartupLoadingController::MaintenanceText() {
    const std::string& custom = Shared::sharedData().Settings.CustomMaintenanceText;
    return custom.empty() ? Texts::Of("MAINTENANCE_ERROR_DESC") : custom;
}

Routine StartupLoadingController::CountMaintenanceDown(Ref<PopupController> popup) {
    while (Shared::sharedData().Settings.Maintenance.IsOngoing()) {
        const int seconds = Shared::sharedData().Settings.Maintenance.GetSecondsRemaining();
        popup->SetPlainContentText(fmt::format("{}\n{} {}", MaintenanceText(), Texts::Of("MAINTENANCE_ERROR_ENDING"),
                                               NetUtils::HumanTime(float(seconds), false, true)));
        co_await Seconds(1);
    }
    countdown = {};
    PopupManager::Instance()->ClosePopup();
    RestartOnlineCheck(true);
}

/// The popup rests on older data, which may even be that of the last run.
void StartupLoadingController::OnSharedUpdated() {
    if (!isShowingMaintenance)
        return;
    PopupManager::Instance()->ClosePopup();
    RestartOnlineCheck(false);
}

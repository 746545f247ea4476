/*
 * Brings the player from the start of the game to a backend login and keeps that login alive. The
 * first login waits for shared data without maintenance; from then on a routine repeats failed
 * ones. `Login` chooses between the plain way and the platform's sign-in, which ends in a backend
 * login whether it succeeds or not. Finished online races log in once more for a fresh record.
 */
#include "startup/Startup.h"

#include "backend/client/Backend.h"
#include "backend/client/ServerAccounts.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Settings.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "startup/guards/IntegrityCheck.h"

namespace {

constexpr std::string_view socialLoginKey = "social_login";
constexpr std::string_view firstSessionKey = "FIRST_SESSION";

} // namespace

void Startup::OnAwake() {
    Start(AssetDownloadManager::Instance()->InitializeAssetSystem(false));
    Shared::OnSharedUpdated.Add(this, &Startup::OnSharedLoaded);
    Backend::OnLogin.Add(this, &Startup::OnLogin);
    AppTrackingManager::OnTrackingAcceptanceConfirmed.Add(this, &Startup::OnPersonalizedAdsSelectionConfirmed);
    AppTrackingManager::OnTrackingDenialConfirmed.Add(this, &Startup::OnPersonalizedAdsSelectionConfirmed);
    GameHelper::OnGameFinished.Add(this, &Startup::OnGameFinished);
}

bool Startup::HasUsedSocialLogin() {
    return Settings::Int(socialLoginKey) > 0;
}

void Startup::SetHasUsedSocialLogin(bool used) {
    Settings::Set(socialLoginKey, int{used});
    Settings::Save();
}

// Noting the session isn't enough to end it: the first race or the first cup must be over too.
// Until both hold, the rating decides, and one that has reached `FtueEndRank` gives false.
bool Startup::IsFirstSession() {
    const bool isPastFirstRace =
        RaceGoalManager::HasFinishedFirstRace() || FtueCupController::Instance()->IsFtueCupFinished();
    if (Settings::Has(firstSessionKey) && isPastFirstRace)
        return false;
    return User::Me()->SkillRating < Shared::sharedData().Rank.FtueEndRank;
}

void Startup::NoteFirstSession() {
    Settings::Set(firstSessionKey, 1);
    Settings::Save();
}

void Startup::Login() {
    // The backend would make a new account for the id that it no longer knows.
    if (AccountDeleteHelper::IsAccountDeleted())
        return;
    // The platform's sign-in is tried only for a returning player who used it before and isn't
    // signed in now. Everybody else goes straight to the backend.
    if (!HasUsedSocialLogin() || Services::signIn->IsAuthenticated() || IsFirstSession()) {
        Backend::Instance()->Login();
        return;
    }
    Log::Info("Logging in to social because logged in before but not authenticated...");
    SocialLogin();
}

void Startup::SocialLogin(std::function<void(bool)> callback) {
    // The handle is kept so that `IsLoginMissing` can see a sign-in under way and doesn't start a
    // second login beside it.
    signingIn = Start(SignInAndLogIn(std::move(callback)));
}

Routine Startup::SignInAndLogIn(std::function<void(bool)> callback) {
    Log::Info("Attempting social login authentication...");
    const std::shared_ptr<SignInService> platform = Services::signIn;
    const SignInService::Answer answer = co_await platform->Authenticate();
    // Stores a failure as well, so the next `Login` goes straight to the backend and doesn't ask
    // the platform again.
    SetHasUsedSocialLogin(answer.success);
    const std::string shownId = Backend::Masked(Backend::Instance()->SocialId());
    if (answer.success) {
        Log::Info("Social login finished: + " + shownId +
                  ". Waiting for backend login until triggering social login finished event...");
    } else {
        // On a platform without a sign-in this is the usual way, and no error.
        const auto log = platform->IsAvailable() ? Log::Error : Log::Info;
        log("Social login failed: " + answer.message);
        SocialLoginAuthenticationFailed.Raise();
    }

    // Runs after a failed sign-in too, so the player gets in without one. The captures are copies,
    // because the routine may be over when the reply comes.
    Backend::Instance()->Login([=](HttpRequest& request) {
        // Another reply will follow, and `callback` should hear only the final result.
        if (request.IsResendPending)
            return;
        // Tells how the backend login went, even if the platform's sign-in failed before it.
        if (callback)
            callback(request.IsSuccess());
        if (answer.success) {
            Log::Info("Social login success and backend login success: " + shownId);
            SocialLoginAuthenticationFinished.Raise();
        }
    });
}

void Startup::SocialLogout() {
    if (!Services::signIn->IsAuthenticated())
        return;
    // Without this, the next `Login` would start the sign-in that the player has just left.
    SetHasUsedSocialLogin(false);
    Services::signIn->SignOut();
    Backend::Instance()->Login();
}

// During maintenance it returns while still subscribed, so the next update of the shared data
// tries again.
void Startup::OnSharedLoaded() {
    // The first login is still owed when the data that ends the maintenance comes.
    if (Shared::sharedData().Settings.ForceMaintenance)
        return;
    // From here on, later updates of the shared data must not log in again or start a second retry
    // routine.
    Shared::OnSharedUpdated.Remove(this, &Startup::OnSharedLoaded);
    Login();
    Start(RepeatFailedLogins());
}

// True if there has been no login or the last one failed, and nothing speaks against a new one: no
// login or sign-in is running, the account is certain and not deleted, and the integrity check has
// no verdict.
bool Startup::IsLoginMissing() const {
    const Backend& backend = *Backend::Instance();
    return (!Backend::HasLoggedIn() || backend.HasLoginFailed) && !backend.IsLoggingIn && !signingIn.Running() &&
           !ServerAccounts::IsUnsure() && !IntegrityCheck::Instance()->HasVerdict() &&
           !AccountDeleteHelper::IsAccountDeleted();
}

/// The server may be away whenever a login is due, and the player goes on meanwhile.
Routine Startup::RepeatFailedLogins() {
    constexpr float secondsBeforeRetry = 1;
    for (;;) {
        co_await Until([this] { return IsLoginMissing(); });
        Log::Info("Backend login failed. Trying again in 1sec...");
        co_await Seconds(secondsBeforeRetry);
        // Asked again because a login may have started or succeeded during the wait.
        if (IsLoginMissing())
            Login();
    }
}

// A failure needs nothing here, since `RepeatFailedLogins` notices it by itself.
void Startup::OnLogin(bool success) {
    if (!success)
        return;
    Log::Info(fmt::format("Login ok! User: {} {}", User::Me()->Id, User::Me()->Username));
    GameHelper::Instance()->GetPlayer()->SetUser(User::Me());
    Backend::Instance()->PostCachedScores();
}

// Called for consent and denial alike. A choice made outside the startup scene doesn't start a
// sign-in.
void Startup::OnPersonalizedAdsSelectionConfirmed() {
    if (LevelManager::Instance()->IsStartup())
        SocialLogin();
}

/// The fresh record brings what the server has granted for the race.
void Startup::OnGameFinished() {
    // A career race is concluded by its own manager and needs no new login.
    if (RaceGoalManager::Instance()->CheckForCareerRace()) {
        RaceGoalManager::Instance()->CareerRaceEnd();
        return;
    }
    if (!GameManager::IsOnline() || !MatchmakingHelper::IsMatchmaking())
        return;
    User::Me()->Token.clear();
    Backend::Instance()->Login();
}

#include "startup/StartupLoadingController.h"

#include "backend/client/Backend.h"
#include "core/Menus.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "services/consent/AppTrackingManager.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "startup/Startup.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/guards/EulaUtility.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

// From a good online check into the game: the way of a new player, and that of any other.

namespace {

constexpr std::string_view sessionCountKey = "SESSION_COUNT";

void LoadMainMenu() {
    Log::Info("Starting Scene Load");
    LevelManager::Instance()->LoadTransition(std::string(LevelManager::MainMenuScene));
}

void LoadFirstRace(const FtueCupController& firstCup) {
    Log::Info("Starting Scene Load");
    LevelManager::selectedCup = firstCup.GetFtueCup();
    GameManager::careerLevel = firstCup.GetNextLevel();
    LevelManager::Instance()->Load(GameManager::careerLevel->trackID, GameType::CAREER);
}

} // namespace

void StartupLoadingController::StartGame() {
    if (Startup::IsFirstSession())
        PopupManager::Instance()->OpenPopup("ConsentPopup");
    else
        LoadFirstScene();
}

bool StartupLoadingController::HasPlayerAuthenticatedWithValidSocialId() {
    return Services::signIn->IsAuthenticated() && !Backend::Instance()->SocialId().empty();
}

void StartupLoadingController::SocialLoginAuthenticationFailed() {
    Log::Info("Social login authentication failed.");
    hasSocialLoginAuthenticationFailed = true;
    OpenFtuePopups();
}

void StartupLoadingController::SocialLoginAuthenticationFinished() {
    Log::Info("Social login authentication finished.");
    hasSocialLoginAuthenticationFailed = !HasPlayerAuthenticatedWithValidSocialId();
    if (hasSocialLoginAuthenticationFailed) {
        Log::Error("Social login authentication finished but social ID is not valid! Skipping social login...");
        OpenFtuePopups();
    } else if (Startup::IsFirstSession()) {
        Log::Info("Existing account found, but continue FTUE: Has existing social ID but FTUE not finished yet.");
        OpenFtuePopups();
    } else if (wasFirstSessionOnStartup) {
        Log::Info("Existing account found: Fresh install but logged in on an existing social ID.");
        if (isUpdateRequired) {
            Log::Info("Existing account found, but update required: Cannot login with existing ID before updating!");
            return;
        }
        // First, so that a popup of the check takes its place, and isn't closed with it.
        PopupManager::Instance()->OpenPopup("AccountFoundPopup");
        BeginOnlineCheck();
    }
}

void StartupLoadingController::OpenFtuePopups() {
    if (!Startup::IsFirstSession() || std::exchange(hasOpenedFtuePopups, true))
        return;
    if (!ShowDeeplinkReward())
        HandleDownloadingAssetsPopup();
}

void StartupLoadingController::HandleDownloadingAssetsPopup() {
    OnHandleDownloadingAssetsPopup.Raise();
    PopupManager::Instance()->OpenPopup("DownloadingAssetsPopup");
}

void StartupLoadingController::OfferDriverChoice() {
    // Who has been through the first cup on another device has a driver to keep.
    if (FtueCupController::Instance()->IsFtueCupFinished())
        HandleLoadingFirstSessionScene();
    else
        AssetDownloadManager::Instance()->FTUEContinueButton();
}

void StartupLoadingController::HandleLoadingFirstSessionScene() {
    if (!Startup::IsFirstSession() && !wasFirstSessionOnStartup) {
        Log::Error("Unexpected character selection scenario!");
        return;
    }
    Log::Info("Character selection confirmed: Handle loading first session scene");
    const std::string loading = Texts::Of("POPUP_TITLE_LOADING");
    waitingPopup = PopupManager::Instance()->WaitingPopup(loading, loading);
    LoadFirstScene();
}

void StartupLoadingController::OnDestroy() {
    const Ref<PopupManager>& popups = PopupManager::Instance();
    if (popups && waitingPopup && popups->CurrentOpenPopup() == waitingPopup)
        popups->ClosePopup(true);
}

void StartupLoadingController::LoadFirstScene() {
    ReportConversion();
    if (Startup::IsFirstSession())
        BeginFirstSession();
    else
        Start(BeginLaterSession());
}

void StartupLoadingController::BeginFirstSession() {
    Settings::Set(sessionCountKey, 1);
    Startup::NoteFirstSession();
    MenuStateController::nextStart = Menus::home;
    AssetDownloadManager& assets = *AssetDownloadManager::Instance();
    assets.Start(assets.InitializeAssetSystem(true));

    const FtueCupController& firstCup = *FtueCupController::Instance();
    if (firstCup.IsFtueCupFinished())
        LoadMainMenu();
    else
        LoadFirstRace(firstCup);
}

Routine StartupLoadingController::BeginLaterSession() {
    if (Settings::Int(AppTrackingManager::personalizedAdsKey) == 1 &&
        AppTrackingManager::IsAppTrackingStatusUndetermined())
        AppTrackingManager::Instance()->OnPersonalizedAdsAccepted();
    if (!EulaUtility::HasAcceptedTheLatestEula())
        co_await EulaUtility::AcceptLatestEula();
    Settings::Set(sessionCountKey, Settings::Int(sessionCountKey) + 1);
    Settings::Save();

    AssetDownloadManager& assets = *AssetDownloadManager::Instance();
    co_await assets.InitializeAssetSystem(false);
    co_await assets.InitialDownloadCheck();
    if (!AssetDownloadManager::IsDownloaded()) {
        PopupManager::Instance()->OpenPopup("DownloadingAssetsPopup");
        co_return;
    }
    co_await assets.InitializeAssetSystem(true);
    LoadMainMenu();
}

/*
 * Sends the game back to the start-up scene, on request or when it returns from a long stay in the
 * background. OnBackgrounded notes the time and OnForegrounded measures from it, reloading once
 * reloadAfterMinutes is reached. An ad clears the noted time, so the time spent on it doesn't
 * count.
 */
#include "startup/guards/GameReloadHandler.h"

#include "backend/client/Backend.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "services/ads/AdManager.h"
#include "services/notifications/LocalNotificationSender.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "ui/popups/PopupManager.h"

void GameReloadHandler::Describe(Description<GameReloadHandler>& d) {
    d.Field("reloadAfterMinutes", &GameReloadHandler::reloadAfterMinutes);
}

void GameReloadHandler::ReloadGame() {
    if (LevelManager::Instance()->IsStartup()) {
        Log::Info("Scene was not reloaded because already in startup scene.");
        return;
    }
    if (PopupManager::Instance()->IsPopupActive())
        PopupManager::Instance()->ClosePopup(true);
    // A deleted account has nothing left to log in to, but the start-up scene is loaded all the
    // same.
    if (!AccountDeleteHelper::IsAccountDeleted())
        Backend::Instance()->Login();
    Scenes::Load(std::string(LevelManager::StartupScene));
    OnGameReloaded.Raise();
}

void GameReloadHandler::OnBackgrounded() {
    constexpr int comeBackNotification = 3;
    OnGameBackgrounded.Raise();
    const Ref<AdManager>& ads = AdManager::Instance();
    if (ads && (ads->IsOpeningAd() || ads->IsPlayingAd())) {
        LocalNotificationSender::Instance()->CancelNotification(comeBackNotification);
        SpareForAd();
    } else {
        applicationBackgroundedTime = Time::UtcNow();
    }
}

void GameReloadHandler::OnForegrounded() {
    OnGameForegrounded.Raise();
    // No time is noted if an ad cleared it or an earlier report of the same return has used it up.
    if (!applicationBackgroundedTime)
        return;
    // An ad that wasn't yet opening when the game left may be playing by now, so the question is
    // asked again here.
    if (AdManager::Instance() && AdManager::Instance()->IsPlayingAd())
        return SpareForAd();

    // Taking the time also empties the field, so a second report of the same return stops at the
    // check above. With a limit of 5, a stay of 4.9 minutes goes on and one of 5 reloads.
    const double minutes = (Time::UtcNow() - *std::exchange(applicationBackgroundedTime, {})).TotalMinutes();
    if (minutes < reloadAfterMinutes) {
        if (AdManager::Instance())
            AdManager::Instance()->HandleForegrounding(minutes);
        Log::Info(
            fmt::format("GameReloadHandler: Not reloading game because only {:.1f} spent in pause (limit is {:.1f})",
                        minutes, reloadAfterMinutes));
        return;
    }
    Log::Info(fmt::format("GameReloadHandler: Reloading game because pause time was over {:.1f}", reloadAfterMinutes));
    ReloadGame();
}

/// An ad sends the game to the background, but the player hasn't left.
void GameReloadHandler::SpareForAd() {
    Log::Info("GameReloadHandler: Is playing ad. Not attempting to reset.");
    applicationBackgroundedTime.reset();
}

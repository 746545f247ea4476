#include "progression/leagues/SeasonManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "economy/claims/ChestClaim.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "progression/pass/ZestPassManager.h"
#include "services/notifications/LocalNotificationSender.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

namespace {

struct PreviousSeasonBackendResponse {
    /// The number of the current season, which began when the previous one ended.
    int Season = 0;
    DateTime Ended;

    static void Describe(Description<PreviousSeasonBackendResponse>& d) {
        d.Field("Season", &PreviousSeasonBackendResponse::Season);
        d.Field("Ended", &PreviousSeasonBackendResponse::Ended);
    }
};

struct PreviousSeasonResetResponse {
    int InitialRank = -1;
    int SeasonNumber = -1;

    static void Describe(Description<PreviousSeasonResetResponse>& d) {
        d.Field("InitialRank", &PreviousSeasonResetResponse::InitialRank);
        d.Field("SeasonNumber", &PreviousSeasonResetResponse::SeasonNumber);
    }
};

TimeSpan Days(int count) {
    return {count * TimeSpan::ticksPerDay};
}

} // namespace

DateTime Season::EndTime() const {
    return startTime + Days(Shared::sharedData().Seasons.SeasonInterval);
}

TimeSpan Season::GetTimeLeft() const {
    return std::max(EndTime() - Time::UtcNow(), TimeSpan{});
}

int Season::GetTimeLeftInDays() const {
    return std::max(int((EndTime().Date() - Time::UtcNow().Date()).TotalDays()), 0);
}

int Season::TimeUntilNextZestPassQuests() const {
    const int interval = Shared::sharedData().Quests.ZestPassQuestIntervalDays;
    return interval > 0 ? interval - int((Time::UtcNow() - startTime).TotalDays()) % interval : 0;
}

void SeasonManager::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &SeasonManager::TryGetSeasonEnd);
    Backend::OnBackendUpdate.Add(this, &SeasonManager::TryGetSeason);
    ChestOpenMenuController::onViewClose.Add(this, &SeasonManager::OnChestViewClosed);
}

void SeasonManager::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &SeasonManager::TryGetSeasonEnd);
    Backend::OnBackendUpdate.Remove(this, &SeasonManager::TryGetSeason);
    ChestOpenMenuController::onViewClose.Remove(this, &SeasonManager::OnChestViewClosed);
}

/// Seasons also end while the game is open.
void SeasonManager::TryGetSeason() {
    const bool isRunning = currentSeason && currentSeason->GetTimeLeft() > TimeSpan{};
    if (isRunning || std::exchange(isAskingForSeason, true))
        return;
    Backend::Instance()->GetLastSeason([self = Ref(this)](HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->TakeSeason(reply);
    });
}

void SeasonManager::TakeSeason(const HttpRequest& reply) {
    isAskingForSeason = false;
    if (reply.IsError())
        return Log::Info(fmt::format("Backend returned error code {} for last season info!", reply.ResponseCode));
    const auto previous = JsonExtensions::ParseJson<PreviousSeasonBackendResponse>(reply.Response());
    if (!previous || previous->Season <= 0)
        return Log::Info(fmt::format("Could not parse last season response: {}", reply.Response()));
    const bool hasTurned = currentSeason && currentSeason->Number != previous->Season;
    currentSeason = Season{previous->Season, previous->Ended};
    lastResetSeason = previous->Season;
    if (hasTurned && ZestPassManager::Instance())
        ZestPassManager::Instance()->Init(true);
    LocalNotificationSender::Instance()->ScheduleSeasonNotifications(currentSeason->EndTime(), GetSeasonNumber());
}

void SeasonManager::TryGetSeasonEnd() {
    if (User::Me()->PendingSeasonChest.empty()) {
        hasAskedForReset = false;
        return;
    }
    if (std::exchange(hasAskedForReset, true))
        return;
    hasUnshownReset = false;
    Backend::Instance()->GetLastSeasonReset([self = Ref(this)](HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->TakeReset(reply);
    });
}

void SeasonManager::TakeReset(const HttpRequest& reply) {
    // After a failure the next record asks again.
    hasAskedForReset = reply.IsSuccess();
    if (reply.IsError())
        return Log::Error(fmt::format("Backend returned error code {} for last season trophies!", reply.ResponseCode));
    const auto reset = JsonExtensions::ParseJson<PreviousSeasonResetResponse>(reply.Response());
    if (!reset || reset->InitialRank <= 0)
        return Log::Error(fmt::format("Could not parse last season reset response: {}", reply.Response()));
    lastResetTrophies = reset->InitialRank;
    if (reset->SeasonNumber >= 0)
        lastResetSeason = reset->SeasonNumber;
    hasUnshownReset = true;
}

std::string SeasonManager::GetLocalizedSeasonName() const {
    return Texts::Format(Texts::Of("SEASON_NAME"), GetSeasonNumber());
}

std::string SeasonManager::GetLocalizedSeasonEnd() const {
    return Texts::Format(Texts::Of("SEASON_ENDS_IN_HEADER_WITH_TIME"), GetSeasonNumber(), FormattedTimeLeft());
}

std::string SeasonManager::GetLocalizedTimeLeft(const std::string& oldTime, bool showText) const {
    if (!currentSeason)
        return {};
    const std::string caption = showText ? Texts::Of("SEASON_TIME_UNTIL") + " " : "";
    const TimeSpan left = currentSeason->GetTimeLeft();
    if (left < Days(1))
        return fmt::format("{}{}{} {}{}", caption, int(left.TotalHours()), Texts::Of("UI_TIME_HOURS"),
                           int(left.TotalMinutes()) % 60, Texts::Of("UI_TIME_MINUTES"));
    return oldTime.empty() ? fmt::format("{}{}{}", caption, int(left.TotalDays()), Texts::Of("UI_TIME_DAYS")) : oldTime;
}

bool SeasonManager::IsEqualOrLessThanFiveDaysUntilSeasonChange() const {
    return currentSeason && currentSeason->GetTimeLeftInDays() <= 5;
}

TimeSpan SeasonManager::TimeUntilNextZestPassQuests() const {
    if (currentSeason)
        return Days(currentSeason->TimeUntilNextZestPassQuests());
    Log::Error("No season found in TimeUntilNextZestPassQuests");
    return {};
}

bool SeasonManager::ShouldShowSeasonEndPopup() const {
    return hasUnshownReset && !User::Me()->PendingSeasonChest.empty();
}

bool SeasonManager::HasLostTrophies() const {
    return lastResetTrophies > Shared::sharedData().Rank.SeasonResetRank;
}

void SeasonManager::ShowSeasonEndPopup() {
    if (Shared::sharedData().Seasons.ShowSeasonEndPopupInsteadOfMenu)
        PopupManager::Instance()->OpenPopup("SeasonEndPopup");
    else
        MenuStateController::OpenMenu("SEASON_END");
    hasUnshownReset = false;
}

void SeasonManager::ClaimSeasonChest() {
    const std::string chest = User::Me()->PendingSeasonChest;
    if (chest.empty())
        return MenuStateController::OpenMenu(MenuStateController::defaultMenuState);
    const auto onEnd = [this, chest](bool succeeded) {
        if (succeeded)
            claimedChest = chest;
        // After a failure the chest still waits, and after a success one of an earlier season may.
        hasUnshownReset = true;
    };
    ChestClaim{.owner = this,
               .chestName = chest,
               .send = [](HttpCallback reply) { Backend::Instance()->ClaimSeasonEndReward(std::move(reply)); },
               .returnTo = MenuStateController::defaultMenuState,
               .onEnd = onEnd}
        .Start();
}

void SeasonManager::OnChestViewClosed(bool toGarage) {
    const std::string chest = std::exchange(claimedChest, {});
    if (!toGarage && !chest.empty() && ChestOpenMenuController::currentChestName == chest)
        OpenWhenQuiet([] { ZestPassManager::Instance()->AdvertiseZestPass(); });
}

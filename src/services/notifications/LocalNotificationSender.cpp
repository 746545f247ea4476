#include "services/notifications/LocalNotificationSender.h"

#include "backend/client/Backend.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "matchmaking/party/PartyHelper.h"
#include "progression/career/FtueCupController.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/quests/QuestManager.h"
#include "services/platform/NotificationService.h"
#include "services/platform/Services.h"
#include "social/parts/PartRequestPopup.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "startup/guards/EulaUtility.h"

#include <algorithm>
#include <limits>

namespace {

constexpr const char* channelId = "LocalNotification";
constexpr double hour = 60 * 60, day = 24 * hour;

/// Those of the home screen's slots.
std::vector<BackendChest> RaceChests() {
    std::vector<BackendChest> chests;
    for (const BackendChest& chest : User::Me()->Chests)
        if ((chest.Source == "test" || chest.Source == "matchmaking") &&
            std::ssize(chests) < ChestSlotManager::slotCount)
            chests.push_back(chest);
    return chests;
}

bool IsLoggedInForChests() {
    if (!Backend::HasLoggedIn())
        Log::Warning("Could not schedule chest notification because not logged in.");
    return Backend::HasLoggedIn();
}

bool IsFirstCupFinished() {
    return FtueCupController::Instance() && FtueCupController::Instance()->IsFtueCupFinished();
}

/// Who has the pass has no allowance of tokens to wait for.
bool HasTokenAllowance() {
    return IsFirstCupFinished() && !ZestPassManager::IsZestPassActive();
}

} // namespace

void LocalNotificationSender::Describe(Description<LocalNotificationSender>& d) {
    d.Field("leagueChestForgottenMinutes", &LocalNotificationSender::leagueChestForgottenMinutes);
    d.Field("d3NotificationMinutes", &LocalNotificationSender::d3NotificationMinutes);
    d.Field("d7NotificationMinutes", &LocalNotificationSender::d7NotificationMinutes);
    d.Field("notificationTimeScale", &LocalNotificationSender::notificationTimeScale);
}

void LocalNotificationSender::OnAwake() {
    PartRequestPopup::OnPartRequested.Add(this, &LocalNotificationSender::ScheduleClanPartRequestAvailableNotification);
}

void LocalNotificationSender::OnStart() {
    Services::notifications->Initialize({channelId, "Default Game Channel", "Generic notifications"});
    Start(ScheduleWithDelayRoutine());
}

Routine LocalNotificationSender::ScheduleWithDelayRoutine() {
    co_await EndOfFrame();
    ScheduleD3Notification();
    ScheduleD7Notification();
    Services::notifications->DismissDelivered();
    CheckIfAppWasOpenedFromLocalNotification();
}

void LocalNotificationSender::CheckIfAppWasOpenedFromLocalNotification() {
    const std::optional<int> id = Services::notifications->OpenedFrom();
    if (!id)
        return;
    Log::Info(fmt::format("App was opened from local notification: {}", *id));
    OnOpenedAppFromLocalNotification.Raise(std::to_string(*id));
}

void LocalNotificationSender::OnPause(bool paused) {
    if (paused)
        OnApplicationBackgrounded();
}

void LocalNotificationSender::OnApplicationBackgrounded() {
    Log::Info("LocalNotificationSender: OnApplicationBackgrounded");
    if (AccountDeleteHelper::IsAccountDeleted() || !EulaUtility::HasAcceptedTheLatestEula())
        return Services::notifications->CancelAll();
    ScheduleChallengeAvailableNotification();
    if (std::exchange(SchedulePartyStarting, false)) {
        const Party* party = PartyHelper::GetAnyPartyStartingSoon();
        SchedulePartyEventStarting(party ? Texts::Of(party->LocalizedName) : "", party ? party->StartDate : DateTime());
    }
    if (const Ref<ZestPassManager>& pass = ZestPassManager::Instance();
        pass && std::exchange(pass->ScheduleTokenNotifications, false)) {
        ScheduleZestPassTokensAvailableNotification();
        ScheduleZestPassTokensFullNotification();
    }
}

void LocalNotificationSender::CancelNotification(int id) {
    Services::notifications->Cancel(id);
    Log::Info(fmt::format("LocalNotificationSender: CancelNotification: {}", id));
}

void LocalNotificationSender::ScheduleNotification(int id, const std::string& title, const std::string& body,
                                                   DateTime deliveryTime) {
    Services::notifications->Schedule({id, channelId, title, body, deliveryTime, "icon", "icon_large"});
    Log::Info(fmt::format("LocalNotificationSender: ScheduleNotification: {} | {} | {} | {}", id, title, body,
                          deliveryTime.Iso()));
}

void LocalNotificationSender::Schedule(NotificationId id, const std::string& textName, DateTime deliveryTime) {
    ScheduleNotification(static_cast<int>(id), Texts::Of("NOTIFICATION_" + textName + "_TITLE"),
                         Texts::Of("NOTIFICATION_" + textName + "_BODY"), deliveryTime);
}

void LocalNotificationSender::ScheduleForSeason(NotificationId id, const std::string& textName, int season,
                                                DateTime deliveryTime) {
    ScheduleNotification(static_cast<int>(id), Texts::Format(Texts::Of("NOTIFICATION_" + textName + "_TITLE"), season),
                         Texts::Of("NOTIFICATION_" + textName + "_BODY"), deliveryTime);
}

DateTime LocalNotificationSender::After(double seconds, double least) const {
    return Time::UtcNow().AddSeconds(std::max(notificationTimeScale * seconds, least));
}

void LocalNotificationSender::ScheduleD3Notification() {
    Schedule(NotificationId::D3, "D3", AfterMinutes(d3NotificationMinutes));
}

void LocalNotificationSender::ScheduleD7Notification() {
    Schedule(NotificationId::D7, "D7", AfterMinutes(d7NotificationMinutes));
}

void LocalNotificationSender::ScheduleLeagueChestAvailableNotification() {
    if (!IsLoggedInForChests())
        return;
    std::vector<BackendChest> chests = RaceChests();
    std::erase_if(chests,
                  [](const BackendChest& chest) { return chest.State != ChestState::OPENING || chest.CanOpen; });
    const auto next = std::ranges::min_element(chests, {}, &BackendChest::GetDoneTime);
    if (next == chests.end())
        return Cancel(NotificationId::LeagueChestAvailable);
    constexpr double leastSeconds = 10;
    Schedule(NotificationId::LeagueChestAvailable, "CHEST_AVAILABLE",
             After((next->GetDoneTime() - Time::UtcNow()).TotalSeconds(), leastSeconds));
}

bool LocalNotificationSender::ScheduleLeagueChestForgottenNotification() {
    if (!IsLoggedInForChests())
        return false;
    const std::vector<BackendChest> chests = RaceChests();
    const auto opening = std::ranges::find(chests, ChestState::OPENING, &BackendChest::State);
    const bool canClaim = opening != chests.end() && opening->CanOpen;
    const bool canUnlock = opening == chests.end() && std::ranges::any_of(chests, [](const BackendChest& chest) {
                               return chest.State == ChestState::CLOSED && chest.SecondsLeft <= 0;
                           });
    Cancel(NotificationId::LeagueChestUnlockForgotten);
    Cancel(NotificationId::LeagueChestClaimForgotten);
    if (canClaim)
        Schedule(NotificationId::LeagueChestClaimForgotten, "CHEST_FORGOTTEN",
                 AfterMinutes(leagueChestForgottenMinutes));
    else if (canUnlock)
        Schedule(NotificationId::LeagueChestUnlockForgotten, "CHEST_UNLOCK_FORGOTTEN",
                 AfterMinutes(leagueChestForgottenMinutes));
    return canClaim || canUnlock;
}

void LocalNotificationSender::ScheduleEventNotification(std::string_view eventName, int secondsToEvent) {
    const DateTime start = Time::UtcNow().AddSeconds(secondsToEvent);
    if (eventName == "ExtraCoins")
        Schedule(NotificationId::EventExtraCoins, "EVENT_EXTRA_COINS", start);
    else if (eventName == "FastChest")
        Schedule(NotificationId::EventExtraChests, "EVENT_FAST_CHEST", start);
    else if (eventName == "ExtraTokens")
        Schedule(NotificationId::EventExtraTokens, "EVENT_DOUBLE_TOKENS", start);
    // So the server says that none is planned.
    else if (eventName != "None")
        Log::Error(fmt::format("Could not schedule event notification. Invalid eventName: {}", eventName));
}

void LocalNotificationSender::ScheduleChallengeAvailableNotification() {
    if (!IsFirstCupFinished())
        return;
    if (!Backend::HasLoggedIn())
        return Log::Info("Could not schedule quest notification because not logged in.");
    const int seconds = QuestManager::GetSecondsUntilNextQuest();
    if (seconds <= 0 || seconds == std::numeric_limits<int>::max())
        return Cancel(NotificationId::ChallengeAvailable);
    constexpr int questsBeforeTeaser = 5;
    const bool isTeaser = User::Me()->QuestCounter > questsBeforeTeaser;
    ScheduleNotification(
        static_cast<int>(NotificationId::ChallengeAvailable), Texts::Of("NOTIFICATION_CHALLENGE_AVAILABLE_TITLE"),
        Texts::Of(isTeaser ? "NOTIFICATION_CHALLENGE_AVAILABLE_TEASER_BODY" : "NOTIFICATION_CHALLENGE_AVAILABLE_BODY"),
        Time::UtcNow().AddSeconds(seconds));
}

void LocalNotificationSender::ScheduleSeasonNotifications(DateTime utcEndTime, int season) {
    const double left = (utcEndTime - Time::UtcNow()).TotalSeconds();
    if (left > day)
        ScheduleForSeason(NotificationId::SeasonEnding, "SEASON_ENDING", season, utcEndTime.AddSeconds(-day));
    ScheduleForSeason(NotificationId::SeasonEnded, "SEASON_END", season, utcEndTime.AddSeconds(2 * hour));
    const int halfSeason = Shared::sharedData().Seasons.SeasonInterval / 2;
    if (left < halfSeason * day)
        ScheduleForSeason(NotificationId::SeasonStarted, "SEASON_START", season + 1, utcEndTime.AddSeconds(day));
}

void LocalNotificationSender::ScheduleClanPartRequestAvailableNotification(const PartRequest& /*partRequest*/) {
    const int minutes = Shared::sharedData().PartRequestSettings.RequestCooldownMinutes;
    if (IsFirstCupFinished() && Backend::HasLoggedIn() && minutes > 0)
        Schedule(NotificationId::ClanPartRequestAvailable, "PART_REQUEST_AVAILABLE", AfterMinutes(minutes));
}

void LocalNotificationSender::ScheduleZestPassTokensAvailableNotification() {
    if (!HasTokenAllowance())
        return Cancel(NotificationId::ZestPassTokensAvailable);
    const std::optional<DateTime> refill = ZestPassManager::GetTokenRefreshTime();
    if (!Backend::HasLoggedIn() || !refill)
        return;
    if (User::Me()->GetBalance(Currency::passAllowance) > 0)
        Cancel(NotificationId::ZestPassTokensAvailable);
    else
        Schedule(NotificationId::ZestPassTokensAvailable, "TOKENS_AVAILABLE", *refill);
}

void LocalNotificationSender::ScheduleZestPassTokensFullNotification() {
    if (!HasTokenAllowance())
        return Cancel(NotificationId::ZestPassTokensFull);
    const BackendBalance* tokens = User::Me()->GetBalanceDef(Currency::passAllowance);
    if (!Backend::HasLoggedIn() || !tokens)
        return;
    if (tokens->Amount >= tokens->MaxAmount || tokens->AmountPerUnit <= 0)
        return Cancel(NotificationId::ZestPassTokensFull);
    const int missing = (tokens->MaxAmount - tokens->Amount + tokens->AmountPerUnit - 1) / tokens->AmountPerUnit;
    Schedule(NotificationId::ZestPassTokensFull, "TOKENS_FULL",
             tokens->GetNextTime().AddSeconds((missing - 1) * tokens->HoursPerUnit * hour));
}

void LocalNotificationSender::SchedulePartyEventStarting(const std::string& partyName, DateTime startDate) {
    if (!PartyHelper::GetAnyPartyStartingSoon() || startDate <= Time::UtcNow())
        Cancel(NotificationId::PartyEventStarting);
    else if (Backend::HasLoggedIn())
        ScheduleNotification(static_cast<int>(NotificationId::PartyEventStarting), partyName,
                             Texts::Of("NOTIFICATION_PARTY_EVENT_STARTING_BODY"), startDate);
}

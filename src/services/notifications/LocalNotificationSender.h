#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/DateTime.h"

struct BackendChest;
struct PartRequest;

/// Each has one place in the schedule. The numbers are what a click on a notification tells the game's next start.
enum class NotificationId {
    LeagueChestAvailable = 0,
    LeagueChestUnlockForgotten = 1,
    LeagueChestClaimForgotten = 2,
    DailyChestAvailable = 3,
    EventExtraChests = 5,
    EventExtraCoins = 6,
    ChallengeAvailable = 7,
    EventExtraTokens = 8,
    SeasonEnding = 9,
    SeasonEnded = 11,
    SeasonStarted = 12,
    ClanPartRequestAvailable = 20,
    ZestPassTokensAvailable = 30,
    ZestPassTokensFull = 31,
    PartyEventStarting = 50,
    D3 = 300,
    D7 = 700,
};

/// Has the system remind the player while they are away: of a chest that is ready, a season that ends, an event that
/// begins. Whoever learns of such a thing has it scheduled at once, the rest follows when the game leaves the front.
class LocalNotificationSender : public SingletonBehaviour<LocalNotificationSender> {
public:
    /// The game was started by a click on the notification with this id.
    static inline Event<std::string> OnOpenedAppFromLocalNotification;

    static void Describe(Description<LocalNotificationSender>& d);

    void OnAwake() override;
    void OnStart() override;
    void OnPause(bool paused) override;

    void CancelNotification(int id);
    void ScheduleNotification(int id, const std::string& title, const std::string& body, DateTime deliveryTime);

    void ScheduleD3Notification();
    void ScheduleD7Notification();
    /// Of the race's chest that is ready next.
    void ScheduleLeagueChestAvailableNotification();
    /// Of one that waits to be unlocked or claimed. False if there is none.
    bool ScheduleLeagueChestForgottenNotification();
    void ScheduleEventNotification(std::string_view eventName, int secondsToEvent);
    /// When the next quest comes.
    void ScheduleChallengeAvailableNotification();
    void ScheduleSeasonNotifications(DateTime utcEndTime, int season);
    void ScheduleClanPartRequestAvailableNotification(const PartRequest& partRequest);
    void ScheduleZestPassTokensAvailableNotification();
    void ScheduleZestPassTokensFullNotification();
    void SchedulePartyEventStarting(const std::string& partyName, DateTime startDate);

    /// A party begins soon: the player is to know of it when the game leaves the front.
    bool SchedulePartyStarting = false;

    int leagueChestForgottenMinutes = 5;
    int d3NotificationMinutes = 3 * 24 * 60;
    int d7NotificationMinutes = 7 * 24 * 60;
    /// Shortens the waits, to try them out.
    float notificationTimeScale = 1;

private:
    void OnApplicationBackgrounded();
    void CheckIfAppWasOpenedFromLocalNotification();
    Routine ScheduleWithDelayRoutine();

    void Cancel(NotificationId id) { CancelNotification(static_cast<int>(id)); }
    /// With the texts "NOTIFICATION_..._TITLE" and "..._BODY" of that name.
    void Schedule(NotificationId id, const std::string& textName, DateTime deliveryTime);
    /// The season's number stands in the title.
    void ScheduleForSeason(NotificationId id, const std::string& textName, int season, DateTime deliveryTime);
    DateTime After(double seconds, double least) const;
    DateTime AfterMinutes(double minutes) const { return After(minutes * 60, 60); }
};

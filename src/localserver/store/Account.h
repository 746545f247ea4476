#pragma once

#include "backend/player/User.h"
#include "localserver/store/LeftPeriods.h"

/// What the server keeps about a player and tells nobody. A field added here and to `Describe` needs no migration.
struct HiddenRecord {
    bool isBanned = false;
    /// The player has still to choose a name.
    bool isNameless = false;
    /// As the client last reported them.
    std::string economySegment;
    int purchaserSegment = 0;
    /// Counts the records that were sent, so that the client can tell one that comes late.
    int revision = 0;
    /// The moment from which the record's timers count.
    std::optional<DateTime> timersAt;
    int lastChestId = 0;
    /// That of the trophies and the pass; 0 before the first visit.
    int season = 0;
    /// The server's at the last visit. It is the lower one after the clock was set back.
    int seasonLastSeen = 0;
    std::optional<SeasonReset> lastReset;
    /// The one that the running season has brought already, when a clock was ahead.
    std::string seasonChest;
    /// Paid for while one was running.
    int passesAhead = 0;
    LeftPeriods left;
    /// The id of the race whose statistics came last.
    std::string lastRace;
    /// Of the last race against others. The next one is on another, if it can be.
    std::string lastTrack;
    /// Behind the record's `PendingSeasonChest`.
    std::vector<std::string> seasonChestsOwed;
    /// As they were drawn. What the player did with them is in the record.
    DailyDealResponse deals;

    /// By tier of the running pass: `SeasonPass::Side` as bits.
    std::vector<int> passClaims;
    std::vector<std::string> passChestsOwed, partyChestsOwed;
    /// When the week of the pass's quests began.
    std::optional<DateTime> passWeek;
    /// Which of the three daily chests comes next, and when.
    int dailyChest = 0;
    std::optional<DateTime> dailyChestAt;
    std::optional<DateTime> loginWeekStart;
    /// A bit for each day.
    int loginDaysClaimed = 0;
    /// Ids of the `LoginRewards` that wait for a login.
    std::vector<std::string> loginRewards;

    static void Describe(Description<HiddenRecord>& d);
};

/// A player as the server has them: the record that the client gets, and the rest. Those functions of `User` that
/// read `Shared` or the managers belong to the game's thread; the server's rules read `Transaction::data`.
struct Account : User {
    HiddenRecord hidden;
    /// The transaction then removes the account in place of saving it.
    bool isDeleted = false;

    /// The whole record, for its owner only.
    Json Record() const;
    /// The amount of a currency or token, to change it. Refuses one that the record lacks.
    int& Balance(std::string_view name);
    /// Likewise a kart, locked or not.
    BackendCar& Kart(std::string_view id);
};

#pragma once

#include "backend/data/DailyDeals.h"
#include "backend/player/BackendRecords.h"
#include "progression/quests/QuestData.h"

/// What the end of a season did to a player's trophies.
struct SeasonReset {
    /// The one that began with it.
    int season = 0;
    int trophiesBefore = 0;
    int trophiesAfter = 0;

    static void Describe(Description<SeasonReset>& d);
};

/// A season that the calendar has left, as it was then.
struct LeftSeason {
    int number = 0;
    /// When the player was last seen in it.
    DateTime seenUntil;
    /// How many more than in the season that took its place, so that what is won there isn't lost on the way back.
    int trophies = 0, passTokens = 0, passes = 0;
    std::vector<int> passClaims;
    std::optional<SeasonReset> lastReset;
    std::string chest;

    static void Describe(Description<LeftSeason>& d);
};

/// Likewise the quests of the pass.
struct LeftPassWeek {
    DateTime start;
    std::vector<QuestData::QuestSlot> quests;

    static void Describe(Description<LeftPassWeek>& d);
};

struct LeftParty {
    PartyProgress progress;
    std::vector<QuestData::QuestSlot> quests;

    static void Describe(Description<LeftParty>& d);
};

struct LeftLoginWeek {
    DateTime start;
    int daysClaimed = 0;

    static void Describe(Description<LeftLoginWeek>& d);
};

/// What a player had for a time only, as it was when the calendar last moved on to another. A clock that was wrong
/// comes back to that time, and then all of it is there again.
struct LeftPeriods {
    std::optional<LeftSeason> season;
    LeftPassWeek passWeek;
    std::optional<LeftParty> party;
    std::optional<LeftLoginWeek> loginWeek;
    DailyDealResponse deals;

    static void Describe(Description<LeftPeriods>& d);
};

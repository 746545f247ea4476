#include "localserver/store/LeftPeriods.h"

#include "engine/describe/Description.h"

void SeasonReset::Describe(Description<SeasonReset>& d) {
    d.Field("season", &SeasonReset::season);
    d.Field("trophiesBefore", &SeasonReset::trophiesBefore);
    d.Field("trophiesAfter", &SeasonReset::trophiesAfter);
}

void LeftSeason::Describe(Description<LeftSeason>& d) {
    d.Field("number", &LeftSeason::number);
    d.Field("seenUntil", &LeftSeason::seenUntil);
    d.Field("trophies", &LeftSeason::trophies);
    d.Field("passTokens", &LeftSeason::passTokens);
    d.Field("passes", &LeftSeason::passes);
    d.Field("passClaims", &LeftSeason::passClaims);
    d.Field("lastReset", &LeftSeason::lastReset);
    d.Field("chest", &LeftSeason::chest);
}

void LeftPassWeek::Describe(Description<LeftPassWeek>& d) {
    d.Field("start", &LeftPassWeek::start);
    d.Field("quests", &LeftPassWeek::quests);
}

void LeftParty::Describe(Description<LeftParty>& d) {
    d.Field("progress", &LeftParty::progress);
    d.Field("quests", &LeftParty::quests);
}

void LeftLoginWeek::Describe(Description<LeftLoginWeek>& d) {
    d.Field("start", &LeftLoginWeek::start);
    d.Field("daysClaimed", &LeftLoginWeek::daysClaimed);
}

void LeftPeriods::Describe(Description<LeftPeriods>& d) {
    d.Field("season", &LeftPeriods::season);
    d.Field("passWeek", &LeftPeriods::passWeek);
    d.Field("party", &LeftPeriods::party);
    d.Field("loginWeek", &LeftPeriods::loginWeek);
    d.Field("deals", &LeftPeriods::deals);
}

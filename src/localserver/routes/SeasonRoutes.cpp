#include "localserver/economy/SeasonCalendar.h"
#include "localserver/routes/Routes.h"

namespace {

/// Despite its path it tells the running season, which began when the one before it ended.
Json RunningSeason(Call& call) {
    const Season& season = SeasonCalendar::Current(call);
    return Json::Object({{"Id", season.number - 1}, {"Season", season.number}, {"Ended", season.start.Iso()}});
}

Json LastReset(Call& call) {
    const std::optional<SeasonReset>& reset = call.Me().hidden.lastReset;
    Require(reset.has_value(), "No season has ended for this player", Refusal::Status::NotFound);
    return Json::Object({{"SeasonId", reset->season - 1},
                         {"InitialRank", reset->trophiesBefore},
                         {"ResetedRank", reset->trophiesAfter},
                         {"SeasonNumber", reset->season}});
}

void ClaimSeasonChest(Call& call) {
    SeasonCalendar::ClaimChest(call, call.Me());
}

} // namespace

void AddSeasonRoutes(RouteTable& routes) {
    routes.Get("/user/season/previous", RunningSeason);
    routes.Get("/user/season/lastreset", LastReset);
    routes.Get("/economy/chest/season", ClaimSeasonChest);
}

#include "localserver/economy/SeasonCalendar.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/routes/Routes.h"

namespace {

/// Despite its path it tells the running season, which began when the one before it ended.
Json RunningSeason(Call& call) {
    const ServerSeason& season = SeasonCalendar::Current(call);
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

Json PassClaims(Call& call) {
    return SeasonPass::ClaimStatus(call.Me());
}

void ClaimFreeChest(Call& call, int season, int tier, const std::string& /*kart*/) {
    SeasonPass::Claim(call, call.Me(), season, tier, SeasonPass::Side::Free);
}

void ClaimPremiumChest(Call& call, int season, int tier, const std::string& /*kart*/) {
    SeasonPass::Claim(call, call.Me(), season, tier, SeasonPass::Side::Premium);
}

void ClaimBonusChest(Call& call, int season, const std::string& /*kart*/) {
    SeasonPass::ClaimBonus(call, call.Me(), season);
}

} // namespace

void AddSeasonRoutes(RouteTable& routes) {
    routes.Get("/user/season/previous", RunningSeason);
    routes.Get("/user/season/lastreset", LastReset);
    routes.Get("/economy/chest/season", ClaimSeasonChest);
    routes.Get("/economy/chest/zestpass/rewardstatus", PassClaims);
    routes.Get("/economy/chest/zestpass/{season}/free/{tier}/{kart}", ClaimFreeChest);
    routes.Get("/economy/chest/zestpass/{season}/premium/{tier}/{kart}", ClaimPremiumChest);
    routes.Get("/economy/chest/zestpass/{season}/bonus/{kart}", ClaimBonusChest);
}

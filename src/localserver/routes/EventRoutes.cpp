#include "localserver/league/LeagueEvents.h"
#include "localserver/progress/LoginCalendar.h"
#include "localserver/progress/PartyRun.h"
#include "localserver/routes/Routes.h"

namespace {

Json EventsOfTheLeague(Call& call) {
    const auto secondsTo = [&](DateTime moment) { return int64_t((moment - call.now).TotalSeconds()); };
    const LeagueEvents::Weekend weekend = LeagueEvents::From(call.now);
    const bool isRunning = weekend.start <= call.now;
    const LeagueEvents::Weekend next = LeagueEvents::From(call.now, isRunning ? 1 : 0);
    const LeagueEvents::Weekend second = LeagueEvents::From(call.now, isRunning ? 2 : 1);
    return Json::Object({{"CurrentEvent", LeagueEvents::At(call.now)},
                         {"SecondsToEnd", isRunning ? secondsTo(weekend.end) : 0},
                         {"NextEvent", next.event},
                         {"SecondsToNextEventStart", secondsTo(next.start)},
                         {"SecondNextEvent", second.event},
                         {"SecondsToSecondNextEventStart", secondsTo(second.start)}});
}

void ClaimPartyChest(Call& call, const std::string& /*kart*/) {
    PartyRun::ClaimChest(call, call.Me());
}

void BuyLives(Call& call, const std::string& currency) {
    PartyRun::BuyLives(call, call.Me(), currency);
}

Json LoginWeek(Call& call) {
    return LoginCalendar::Status(call, call.Me());
}

void ClaimLoginDay(Call& call, int day) {
    LoginCalendar::Claim(call, call.Me(), day);
}

} // namespace

void AddEventRoutes(RouteTable& routes) {
    routes.Get("/event", EventsOfTheLeague).Public();
    routes.Get("/economy/chest/party/{kart}", ClaimPartyChest);
    routes.Get("/economy/purchase/party/{currency}", BuyLives);
    routes.Get("/economy/dailyreward/status", LoginWeek);
    routes.Get("/economy/dailyreward/claim/{day}", ClaimLoginDay);
}

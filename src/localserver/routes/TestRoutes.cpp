#include "localserver/economy/ChestSlots.h"
#include "localserver/league/RaceRewards.h"
#include "localserver/routes/Routes.h"

#include <algorithm>

namespace {

/// Before the others, where whoever looks for it finds it first.
void MoveToFront(Account& player) {
    std::ranges::rotate(player.Chests, player.Chests.end() - 1);
}

void GiveChest(Call& call, const std::string& chest, const std::string& /*kart*/) {
    ChestSlots::Add(call.Me(), chest).Source = "test";
    MoveToFront(call.Me());
}

/// With a chest that needs no waiting, whatever the stars and the slots say.
void SimulateWin(Call& call, const std::string& /*kart*/) {
    constexpr int racers = 6;
    Account& player = call.Me();
    if (!RewardLeagueRace(call, player, {.place = 0, .racerCount = racers, .hasFinished = true}).hasChest)
        ChestSlots::Add(player, call.data.Settings.FallbackChest);
    player.Chests.back().State = ChestState::OPENING;
    MoveToFront(player);
}

} // namespace

void AddTestRoutes(RouteTable& routes) {
    routes.Get("/tests/chest/give/{chest}/{kart}", GiveChest);
    routes.Get("/tests/simulate/matchmaking/win/{kart}", SimulateWin);
}

#include "progression/leagues/LeagueManager.h"

#include "backend/data/Shared.h"

LeagueManager::League LeagueManager::GetLeague(int rank) {
    constexpr float endOfLastLeague = 10'000;
    const std::vector<SharedLeague>& leagues = Shared::sharedData().Leagues;
    std::size_t next = 1;
    while (next < leagues.size() && leagues[next].StartRank <= static_cast<float>(rank))
        ++next;
    return {leagues.at(next - 1).StartRank, next < leagues.size() ? leagues[next].StartRank - 1 : endOfLastLeague};
}

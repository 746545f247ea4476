/*
 * Makes the scrolling list, its controller and its row known to the type registry.
 */
#include "engine/describe/Types.h"
#include "social/leaderboards/LeaderboardController.h"
#include "social/leaderboards/LeaderboardItemContainer.h"

void AddLeaderboardTypes(Types& types) {
    types.Add<LeaderboardContent>();
    types.Add<LeaderboardController>();
    types.Add<LeaderboardItemContainer>();
}

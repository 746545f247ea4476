#pragma once

/// Tells how the running race was matched. It cannot look for a match yet.
class MatchmakingHelper {
public:
    /// Trophies, chests and season tokens are at stake.
    static bool IsRankedGame();
};

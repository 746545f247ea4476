#pragma once

/// Tells which league a number of trophies belongs to.
class LeagueManager {
public:
    struct League {
        float startRank = 0;
        float endRank = 0;
    };

    /// The first league for a rank below all.
    static League GetLeague(int rank);
};

#pragma once

#include "backend/data/SharedData.h"

/// The highest league that these trophies have reached.
inline const SharedLeague& LeagueOf(const SharedData& data, int trophies) {
    const SharedLeague* reached = &data.Leagues.at(0);
    for (const SharedLeague& league : data.Leagues)
        if (league.StartRank <= static_cast<float>(trophies))
            reached = &league;
    return *reached;
}

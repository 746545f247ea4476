#pragma once

#include "engine/base/Ref.h"

#include <memory>
#include <vector>

class HighscoreItem;
class TimeTrialTrackDef;
class TrackDef;
struct TimeTrialBotScore;

/// The player's best time on a track among those of the track's ghosts.
struct TimeTrialStanding {
    explicit TimeTrialStanding(const TrackDef& track);

    /// Medal 0 is the hidden ghost's, 1 that of the fastest regular one, and so on.
    int MedalOfEntry(int index) const;
    /// For any entry but the player's.
    const TimeTrialBotScore& GhostOfEntry(int index) const;
    bool HasMedal(int medal) const { return medal + devMedal > ownIndex; }

    Ref<TimeTrialTrackDef> ghosts;
    /// Fastest first, with their places. A player without a time is last, and so is one who only equals a ghost.
    std::vector<std::shared_ptr<HighscoreItem>> entries;
    int ownIndex = 0;
    /// The hidden ghost has been beaten, and is among the entries.
    bool devMedal = false;
};

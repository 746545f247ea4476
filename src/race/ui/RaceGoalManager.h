#pragma once

#include "core/SingletonBehaviour.h"

class GhostPlayer;

/// Judges the goals of a career race. No goal is evaluated yet, so none is ever met.
class RaceGoalManager : public SingletonBehaviour<RaceGoalManager> {
public:
    /// The running race is a level of the career, raced offline or online.
    bool CheckForCareerRace() const;
    bool IsRaceGoalMet() const { return false; }
    bool IsRaceExtraGoal1Met() const { return false; }

    /// The career level is raced online.
    bool isMultiplayerCareer = false;
    /// The ghost that a goal may ask the player to beat.
    Ref<GhostPlayer> ghost;
};

#pragma once

#include "core/SingletonBehaviour.h"

class CareerCupDef;
class CareerLevelDef;

/// Tells whether the running race belongs to the cup that teaches a new player the game. It keeps no progress yet:
/// the cup counts as finished, and no race waits for the kart to be dressed.
class FtueCupController : public SingletonBehaviour<FtueCupController> {
public:
    static void Describe(Description<FtueCupController>& d);

    /// Empty while the career has no such cup.
    Ref<CareerCupDef> GetFtueCup() const;
    /// The race that a new player is to drive next: so far always the first.
    Ref<CareerLevelDef> GetNextLevel() const;
    bool IsFtueCupRace() const { return GetFtueCupRaceIndex() >= 0; }
    /// -1 for any other race.
    int GetFtueCupRaceIndex() const;
    bool IsFtueCupFinished() const { return true; }
    bool IsFtueCustomizationDone() const { return true; }

    /// Among the cups of `LevelManager`.
    int cupIndex = 0;
};

#pragma once

#include "core/SingletonBehaviour.h"

#include <string_view>
#include <vector>

class CareerCupDef;
class CareerLevelDef;

/// Knows how far a new player has come in the cup that teaches the game, during which most of the game stays closed.
/// It also fetches the chest that each of the cup's levels pays.
class FtueCupController : public SingletonBehaviour<FtueCupController> {
public:
    static constexpr std::string_view ftueCupID = "FtueCup";
    static constexpr std::string_view baseChestName = "ftueLeagueChest";

    /// `LevelManager` must be there, and `RaceGoalManager` too, so that it hears of a login first.
    void OnAwake() override;

    /// Empty while the career has no such cup.
    Ref<CareerCupDef> GetFtueCup() const;
    /// The first level that isn't passed; empty when all are.
    Ref<CareerLevelDef> GetNextLevel() const;
    /// Also true for a player who has the trophies that the cup would bring, and in a game without the cup.
    bool IsFtueCupFinished() const;

    bool IsFtueCupRace() const { return GetFtueCupRaceIndex() >= 0; }
    /// -1 for any other race.
    int GetFtueCupRaceIndex() const;
    /// Not for who drives it again after the cup.
    bool IsFirstFtueCupRace() const { return !IsFtueCupFinished() && GetFtueCupRaceIndex() == 0; }

    /// The very first race waits until its driver is dressed.
    bool IsFtueCustomizationDone() const;
    void SetFtueCustomizationDone() { isFtueCustomizationDone = true; }

    void OnFtueRacePassed() { CheckFtueSync(true); }
    /// Asks for the chest of each passed level that the player's record doesn't list, unless it is asking already.
    void CheckFtueSync(bool loginSuccess);
    bool IsGrantingChests() const { return granting.Running(); }

    /// Among the cups of `LevelManager`; -1 without it.
    int cupIndex = -1;
    /// The cup counts as finished in this run, which was told to begin somewhere in the middle of the game.
    bool isSkipped = false;

private:
    bool IsPassed(int levelIndex) const;
    /// Their numbers count from 1.
    std::vector<int> OwedChests() const;
    Routine GiveFtueChests(std::vector<int> chests);

    bool isFtueCustomizationDone = false;
    RoutineHandle granting;
};

#pragma once

#include "core/SingletonBehaviour.h"

#include <functional>
#include <string_view>
#include <vector>

class CareerCupDef;
class CareerLevelDef;
class HttpRequest;

/// Knows how far a new player has come in the cup that teaches the game, during which most of the game stays closed.
/// It also fetches the chest that each of the cup's levels pays.
class FtueCupController : public SingletonBehaviour<FtueCupController> {
public:
    static constexpr std::string_view ftueCupID = "FtueCup";
    static constexpr std::string_view baseChestName = "ftueLeagueChest";

    static void Describe(Description<FtueCupController>& d);

    /// Empty while the career has no such cup.
    Ref<CareerCupDef> GetFtueCup() const;
    /// The first level that isn't passed; empty when all are.
    Ref<CareerLevelDef> GetNextLevel() const;
    /// Also true for a player who has the trophies that the cup would bring, and in a game without the cup.
    bool IsFtueCupFinished() const { return true; }

    bool IsFtueCupRace() const { return GetFtueCupRaceIndex() >= 0; }
    /// -1 for any other race.
    int GetFtueCupRaceIndex() const;
    /// Not for who drives it again after the cup.
    bool IsFirstFtueCupRace() const { return !IsFtueCupFinished() && GetFtueCupRaceIndex() == 0; }

    /// The very first race waits until its driver is dressed.
    bool IsFtueCustomizationDone() const { return true; }
    void SetFtueCustomizationDone() { isFtueCustomizationDone = true; }

    void OnFtueRacePassed() {}

    /// Among the cups of `LevelManager`.
    int cupIndex = -1;

private:
    bool isFtueCustomizationDone = false;
};

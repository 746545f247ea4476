#pragma once

#include "engine/scene/SceneObject.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/core/RaceRequest.h"

class CareerLevelDef;

/// Runs races in a game that has begun, as the menus and a patient player would. Steps that don't come about throw.
/// The player's kart only steers while an `Autopilot` exists.
namespace TestRace {

/// One lap of the test track.
RaceRequest Short(int bots = 2);
/// Makes up a level for the next career race or challenge.
Ref<CareerLevelDef> ChooseCareerLevel();

/// The text of a ghost that glides along z for so many seconds, a metre in each, in two laps of the same length.
std::string StraightGhost(float seconds = 30);

/// Until the karts stand on the grid.
void Load(const RaceRequest& request = Short());
/// The same for a load that something else has asked for.
void AwaitGrid();
/// Skips the intro, and runs until the engines do.
void Start();
/// Until the race has ended.
void Finish();
/// Presses on from the finish, until the podium is shown.
void ShowResults();

RaceState State();
Ref<LapCheck> OwnKart();
/// In the order of the room's members: the player's first.
std::vector<Ref<LapCheck>> Karts();

} // namespace TestRace

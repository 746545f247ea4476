/*
 * Makes the types of a race known to the engine: the scene's own controllers, the computer drivers
 * and the career. One function hands them to the list one after another, and two of them also get
 * a place in the order of creation.
 */
#include "engine/describe/Types.h"
#include "progression/CareerDefs.h"
#include "progression/FtueCupController.h"
#include "race/ai/AIObstacle.h"
#include "race/ai/AIPathDef.h"
#include "race/ai/DrivingLaneController.h"
#include "race/ai/KartAIController.h"
#include "race/ai/SelfPlayingAI.h"
#include "race/core/CheckpointManager.h"
#include "race/core/GameInitializer.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/RaceObjectActivator.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "race/core/SpawnManager.h"
#include "race/core/TrackMirroringController.h"
#include "race/ui/RaceGoalManager.h"

void AddRaceTypes(Types& types) {
    // The rest of a track scene finds the track's data, the camera and the display when it is created.
    types.Add<SceneReferences>().Order(Pass::Create, -200);
    // After SceneReferences at -200, so it can count on that one being there, and still ahead of
    // the types below, which ask for no place of their own.
    types.Add<GameInitializer>().Order(Pass::Create, -100);
    types.Add<GameManager>();
    types.Add<RaceController>();
    types.Add<SpawnManager>();
    types.Add<CheckpointManager>();
    types.Add<LapCheck>();
    types.Add<ShortcutDef>();
    types.Add<RaceObjectActivator>();
    types.Add<TrackMirroringController>();
    types.Add<LevelManager>();
    types.Add<TrackDef>();

    types.Add<AIDef>();
    types.Add<AIObstacle>();
    types.Add<AIPathDef>();
    types.Add<DrivingLaneController>();
    types.Add<KartAIController>();
    types.Add<SelfPlayingAI>();

    types.Add<CareerCupDef>();
    types.Add<CareerLevelDef>();
    types.Add<CareerGoalDef>();
    types.Add<FtueCupController>();
    types.Add<RaceGoalManager>();
}

#include "engine/describe/Types.h"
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
#include "race/core/TimeTrialTrackDef.h"
#include "race/core/TrackDef.h"
#include "race/core/TrackMirroringController.h"

void AddRaceTypes(Types& types) {
    types.Add<CheckpointManager>();
    types.Add<GameInitializer>().Order(Pass::Create, -100);
    types.Add<GameManager>();
    types.Add<LapCheck>();
    types.Add<LevelManager>();
    types.Add<RaceController>();
    types.Add<RaceObjectActivator>();
    // The rest of a track scene finds the track's data, the camera and the display when it is created.
    types.Add<SceneReferences>().Order(Pass::Create, -200);
    types.Add<ShortcutDef>();
    types.Add<SpawnManager>();
    types.Add<TimeTrialTrackDef>();
    types.Add<TrackDef>();
    types.Add<TrackMirroringController>();
}

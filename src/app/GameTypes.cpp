/*
 * Gathers the type lists of the game's folders into one registry. Each list is defined beside its
 * own types and only declared here, so this code needs none of their headers.
 */
#include "app/GameTypes.h"

// Each is the list of one folder, in its file "...Types.cpp".
void AddCoreTypes(Types& types);
void AddWidgetTypes(Types& types);
void AddKartDataTypes(Types& types);
void AddKartPhysicsTypes(Types& types);
void AddTrackTypes(Types& types);
void AddRaceTypes(Types& types);
void AddRaceDisplayTypes(Types& types);
void AddWeaponTypes(Types& types);
void AddNetTypes(Types& types);
void AddBackendTypes(Types& types);
void AddUiTypes(Types& types);
void AddStartupTypes(Types& types);
void AddPresentationTypes(Types& types);
void AddSoundTypes(Types& types);
void AddEnvironmentTypes(Types& types);

// A new list needs a declaration above and a call here. The compiler doesn't notice a forgotten
// call; content that names those types would then find them unknown.
void AddGameTypes(Types& types) {
    AddCoreTypes(types);
    AddWidgetTypes(types);
    AddKartDataTypes(types);
    AddKartPhysicsTypes(types);
    AddTrackTypes(types);
    AddRaceTypes(types);
    AddRaceDisplayTypes(types);
    AddWeaponTypes(types);
    AddNetTypes(types);
    AddBackendTypes(types);
    AddUiTypes(types);
    AddStartupTypes(types);
    AddPresentationTypes(types);
    AddSoundTypes(types);
    AddEnvironmentTypes(types);
}

/*
 * Registers the components of track objects with the `Types` that it is given, one call for each
 * type.
 */
#include "engine/describe/Types.h"
#include "kart/track/objects/DestroyableItemsManager.h"
#include "kart/track/objects/DriveZoneVisualizer.h"
#include "kart/track/objects/DynamicProp.h"
#include "kart/track/objects/KartTrigger.h"
#include "kart/track/objects/MovingObjectMultiSpawnerController.h"
#include "kart/track/objects/MovingObjectSpawner.h"
#include "kart/track/objects/TrackHazard.h"

void AddTrackObjectTypes(Types& types) {
    types.Add<DestroyableItemsManager>();
    types.Add<DriveZoneVisualizer>();
    types.Add<DynamicProp>();
    types.Add<KartTrigger>();
    types.Add<MovingObject>();
    types.Add<MovingObjectMultiSpawnerController>();
    types.Add<MovingObjectSpawner>();
    // `ObjectIDController` has no header of its own name here; one of the includes above brings it
    // in.
    types.Add<ObjectIDController>();
    types.Add<TrackHazard>();
}

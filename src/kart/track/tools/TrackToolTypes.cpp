/*
 * Registers the track tools' components; `RaycasterNoVisual` is absent, being a plain class and no
 * component.
 */
#include "engine/describe/Types.h"
#include "kart/track/tools/RaycastTest.h"
#include "kart/track/tools/TrackHelperTool.h"

void AddTrackToolTypes(Types& types) {
    types.Add<Raycaster>();
    types.Add<RaycastTest>();
    types.Add<TestSplineFollower>();
    types.Add<TrackHelperTool>();
}

/*
 * Adds the track's classes, such as the spline sampler, to the given `Types`.
 */
#include "engine/describe/Types.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/MySplineFollower.h"
#include "kart/track/SplineSampler.h"

void AddTrackTypes(Types& types) {
    types.Add<MeshColliderGUID>();
    types.Add<MySplineFollower>();
    types.Add<SplineSampler>();
}

/*
 * Ties each surface setting of a collider to the name under which the description knows it, so a
 * new setting needs its own line here.
 */
#include "kart/physics/SurfaceData.h"

#include "engine/describe/Description.h"
#include "kart/physics/SurfaceDef.h"

void SurfaceData::Describe(Description<SurfaceData>& d) {
    d.Field("surfaceDef", &SurfaceData::surfaceDef);
    d.Field("isDynamic", &SurfaceData::isDynamic);
    d.Field("dynamicRoot", &SurfaceData::dynamicRoot);
    d.Field("isDriftChallenge", &SurfaceData::isDriftChallenge);
    d.Field("isRoad", &SurfaceData::isRoad);
}

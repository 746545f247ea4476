/*
 * Registers the fields of a surface, and of a kart's sensitivity to one, under their names in the
 * description.
 */
#include "kart/physics/SurfaceDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"

void SurfaceDef::Describe(Description<SurfaceDef>& d) {
    d.Field("tireMarkMaterial", &SurfaceDef::tireMarkMaterial);
    d.Field("surfaceID", &SurfaceDef::surfaceID);
    d.Field("speedMultiplier", &SurfaceDef::speedMultiplier);
    d.Field("accelerationMultiplier", &SurfaceDef::accelerationMultiplier);
    d.Field("frictionMultiplier", &SurfaceDef::frictionMultiplier);
    // Not softened by the kart's stats: KartTraction takes the highest value among the grounded
    // wheels as it is.
    d.Field("cameraShakeMultiplier", &SurfaceDef::cameraShakeMultiplier);
    d.Field("canStartDriftNormal", &SurfaceDef::canStartDriftNormal);
    d.Field("ignoreAngleLimit", &SurfaceDef::ignoreAngleLimit);
    d.Field("overrideSurface", &SurfaceDef::overrideSurface);
    // Read only for a surface with overrideSurface set, where it starts the timer in KartTraction.
    d.Field("overrideSurfaceLength", &SurfaceDef::overrideSurfaceLength);
    d.Field("isOffroad", &SurfaceDef::isOffroad);
}

void SurfaceMultiplier::Describe(Description<SurfaceMultiplier>& d) {
    d.Field("SurfaceID", &SurfaceMultiplier::SurfaceID);
    d.Field("StatPenaltyMultiplier", &SurfaceMultiplier::StatPenaltyMultiplier);
}

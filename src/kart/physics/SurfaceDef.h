#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Ref.h"

class Material;

/// A kind of ground and what it does to a kart that drives on it. The multipliers hold for a kart that feels the
/// surface fully; its stats may soften them.
class SurfaceDef : public Asset {
public:
    enum class SurfaceID { DEFAULT, ASPHALT, GRASS, SAND, RESET, OIL, GRAVEL, ICE, PLASTIC, WATER };

    static void Describe(Description<SurfaceDef>& d);

    Ref<Material> tireMarkMaterial;
    SurfaceID surfaceID = SurfaceID::DEFAULT;
    float speedMultiplier = 1;
    float accelerationMultiplier = 1;
    float frictionMultiplier = 1;
    float cameraShakeMultiplier = 0;
    /// False where landing gives no boost and lingering leads to a reset.
    bool canStartDriftNormal = true;
    /// Wheels hold on to it at any slope that faces up.
    bool ignoreAngleLimit = false;
    /// Sticks to the tyres: its grip lasts for overrideSurfaceLength seconds after the last touch.
    bool overrideSurface = false;
    float overrideSurfaceLength = 0;
    /// Costs the clean-driving bonus.
    bool isOffroad = false;
};

/// How strongly one kart feels one surface, from 0 (not at all) to 1.
struct SurfaceMultiplier {
    static void Describe(Description<SurfaceMultiplier>& d);

    SurfaceDef::SurfaceID SurfaceID = SurfaceDef::SurfaceID::DEFAULT;
    float StatPenaltyMultiplier = 1;
};

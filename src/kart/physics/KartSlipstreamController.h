#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Vectors.h"
#include "kart/physics/RegisteredController.h"

class KartPhysicsController;
class MultiplayerCar;

/// Records the trail that a kart left over the last second. On the player's own kart, when a part makes use of it, it
/// also tells for how long the kart has been following another's trail.
class KartSlipstreamController : public RegisteredController {
public:
    static void Describe(Description<KartSlipstreamController>& d);

    void OnStart() override;
    void OnFixedStep() override;

    /// `t` tells where on the trail it was measured, from 0 to 0.9. A kart that stands has no trail to be near to.
    float GetTrailDistanceToPointSqr(Vec3 point, float& t) const;

    /// Every step in a slipstream, with the seconds spent in it.
    static Event<float, Ref<MultiplayerCar>> OnPlayerSlipStream;
    static Event<float, Ref<MultiplayerCar>> OnPlayerSlipStreamEnded;

    /// How far beside a trail the slipstream reaches, by the place on it.
    Curve relativeMaxDistance;

private:
    void RecordTrail(float dt);
    bool IsInSlipstream() const;
    void RunDown(float dt);

    Ref<KartPhysicsController> physicsController;
    /// Oldest first.
    std::vector<Vec3> pathPoints;
    float pointSaveTimer = 0;
    float slipStreamTime = 0;
    bool doTracking = false;
};

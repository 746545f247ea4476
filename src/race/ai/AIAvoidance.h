#pragma once

#include "engine/base/Ref.h"
#include "race/ai/AIView.h"

#include <vector>

class AIObstacle;
class KartPhysicsController;

/// Keeps a computer driver from running into other karts and marked obstacles.
class AIAvoidance {
public:
    /// `aim`, or the way round what is in the way.
    Vec3 CheckObstacles(const AIView& view, Vec3 aim);
    bool IsDodging() const { return static_cast<bool>(currentObstacle); }

    /// Those that are gone are dropped.
    std::vector<Ref<KartPhysicsController>> otherKarts;

private:
    Vec3 AvoidKarts(const AIView& view, Vec3 aim);
    Vec3 KeepDodgeLane(const AIView& view, Vec3 aim);
    Vec3 PassObstacle(const AIView& view, Vec3 aim);

    Ref<AIObstacle> currentObstacle;
    float obstacleDodgeOffset = 0;
};

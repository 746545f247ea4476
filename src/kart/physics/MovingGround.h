#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Quat.h"

class Transform;

/// Carries a kart along with the platform that it stands on. The kart never becomes the platform's child: it would
/// be hidden or destroyed with it.
class MovingGround {
public:
    /// An empty platform is ground that stands still.
    void StandOn(const Ref<Transform>& platform);
    /// Moves and turns the rider as the platform has since the last call. False without a platform.
    bool Carry(Transform& rider);

private:
    void RememberPose();

    Ref<Transform> root;
    Vec3 lastPosition;
    Quat lastRotation;
};

#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

/// The poses of something that moves in fixed steps, before and after the latest one. Whoever moves it writes them.
class InterpolateData : public Component {
public:
    Vec3 interpolatePositionFrom;
    Quat interpolateRotationFrom;
    Vec3 interpolatePositionTo;
    Quat interpolateRotationTo;
};

#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class LineRenderer;

/// Makes the line on its object crackle from there to a point that moves with a target.
class LightningBolt : public Component {
public:
    void OnCreate() override;
    void OnLateFrame() override;

    Ref<Transform> target;
    /// In the target's space.
    Vec3 end;

private:
    Ref<LineRenderer> line;
};

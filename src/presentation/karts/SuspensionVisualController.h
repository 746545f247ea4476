#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class KartVisibilityController;

/// A strut that stretches between a point of the body and a tyre.
class SuspensionVisualController : public Component {
public:
    static void Describe(Description<SuspensionVisualController>& d);

    void OnCreate() override;
    void OnStart() override;

    void UpdateVisuals();

    Ref<Transform> startPoint, endPoint;
    /// Of the strut's model, along z.
    float length = 1;

private:
    void Stretch();

    Ref<KartVisibilityController> kartVisibility;
    Vec3 scale;
};

#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

enum class AttractorType { BOOST_PAD, ITEM_BOX, COIN };

/// Marks something that computer drivers steer round or, as an attractor, towards. It makes the sphere collider of its
/// object a trigger of its radius, on the layer where they look.
class AIObstacle : public Component {
public:
    static void Describe(Description<AIObstacle>& d);

    void OnStart() override;

    /// In metres, whatever the object's scale.
    float Radius() const { return radius; }
    void SetRadius(float metres);
    Vec3 Position() const;
    /// Metres to the right of the main spline; only static markers know it.
    float Offset() const { return offset; }

    bool isStatic = false;
    bool isAttractor = false;
    AttractorType attractorType = AttractorType::BOOST_PAD;

private:
    float radius = 1;
    float offset = 0;
};

#pragma once

#include "engine/math/Quat.h"
#include "engine/math/Shapes.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

#include <optional>

class KartPhysicsController;
class SpriteRenderer;

/// The soft patch under a kart. It stays on the ground when the kart jumps and fades with the height, which tells the
/// player where the landing will be. KartUpdateController steps it.
class SimpleKartShadowController : public Component {
public:
    static void Describe(Description<SimpleKartShadowController>& d);

    void OnCreate() override;

    void ManualFixedUpdate();
    void ManualLateUpdate();

    /// Above the ground, so that the road doesn't show through.
    float yOffset = 0.03f;
    /// Opacity a second.
    float fadeSpeed = 5;
    /// No shadow is left under a kart this high.
    float fadeHeight = 8;

private:
    std::optional<Plane> FindGround() const;

    Ref<KartPhysicsController> physics;
    Ref<Transform> visualRoot;
    Ref<SpriteRenderer> sprite;
    LayerMask groundLayers;
    // Relative to the body, at the last two steps.
    Vec3 positionFrom, positionTo;
    Quat rotationFrom, rotationTo;
    float targetAlpha = 1;
};

#pragma once

#include "engine/scene/Component.h"
#include "presentation/effects/Fading.h"

class Renderer;
class Transform;

/// Lets the player see through a rival's kart, or what rolls over the road, between the camera and the player's own
/// kart.
class SeeThrough : public Component, public Fading {
public:
    static void Describe(Description<SeeThrough>& d);

    void OnStart() override;
    void OnLateFrame() override;

    void RehearseFading() const override;

    /// What is left of it when it is wholly in the way.
    float leastDensity = 0.3f;
    float changePerSecond = 5;
    /// How much further than a kart it reaches to each side, in metres.
    float widerThanKart = 0;

private:
    bool FindOwnKart();
    /// From 0 to 1.
    float ShareInTheWay();
    void SetDensity(float value);

    Ref<Transform> ownKart, place;
    /// Not what joins it for a moment, such as a pick-up, and would leave it half seen through.
    std::vector<Ref<Renderer>> parts;
    float density = 1;
};

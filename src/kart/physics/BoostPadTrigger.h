#pragma once

#include "engine/scene/SceneObject.h"

#include <optional>

class Particles;

/// Lets a boost pad glow when a kart drives onto it. The boost itself comes from the pad's layer.
class BoostPadTrigger : public Component {
public:
    static void Describe(Description<BoostPadTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;
    void OnFrame() override;

    Ref<Particles> boostPadGlowParticles;
    float playTime = 1;

private:
    std::optional<float> glowTimeLeft;
};

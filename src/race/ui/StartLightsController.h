#pragma once

#include "engine/scene/Component.h"

class Material;

/// Steps the lights over the start line through the countdown. Their texture holds five states, one below the other:
/// dark, one, two and three red lights, and green.
class StartLightsController : public Component {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void CountDownStarted(float secondsLeft);
    Routine CountDown(float secondsLeft);
    void Show(int state);

    Ref<Material> lightsMaterial;
};

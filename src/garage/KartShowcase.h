#pragma once

#include "engine/scene/Component.h"

/// Turns slowly, with the player's kart and driver on it.
class KartShowcase : public Component {
public:
    static void Describe(Description<KartShowcase>& d);

    void OnFrame() override;
    void ShowSelectedKart();

    float degreesPerSecond = 14;

private:
    Ref<SceneObject> shown;
};

#pragma once

#include "engine/scene/Component.h"

/// Fades the race in from black when its scene starts, and can fade it out again.
class RaceFadeController : public Component {
public:
    static void Describe(Description<RaceFadeController>& d);

    void OnStart() override { FadeFromBlack(); }
    void FadeFromBlack();
    void FadeToBlack();

    Ref<SceneObject> fadeRoot;
};

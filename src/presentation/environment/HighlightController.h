#pragma once

#include "engine/scene/Component.h"

class RectTransform;

/// Sweeps a gleam across its rectangle now and then. Each begins at a time of its own.
class HighlightController : public Component {
public:
    static void Describe(Description<HighlightController>& d);

    void OnStart() override;
    void OnFrame() override;

    Ref<RectTransform> highLightItem;
    /// The seconds of a sweep, and of the rest before it.
    float time = 1, delay = 0;

private:
    float timer = 0;
};

#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

/// The sun: it shines along its object's forward. Of several, the one enabled last counts.
class Light : public Component {
public:
    Color color{1, 0.945f, 0.84f};
    float intensity = 1;

    static void Describe(Description<Light>& d);

    void OnEnable() override;
    void OnDisable() override;
};

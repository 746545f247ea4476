#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// The sun as shaders get it.
struct Sun {
    Vec3 direction;
    Color light;
};

/// The sun: it shines along its object's forward. Of several, the one enabled last counts.
class Light : public Component {
public:
    static constexpr Color daylight{1, 0.945f, 0.84f};

    Color color = daylight;
    float intensity = 1;

    static void Describe(Description<Light>& d);
    /// A sunny afternoon if there is no light.
    static Sun Current();

    void OnEnable() override;
    void OnDisable() override;
};

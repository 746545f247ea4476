#pragma once

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

/// The light that isn't the sun's, with a sunny day as its default.
struct Air {
    /// Falls on what faces up, and on what faces down.
    Color skyLight{0.64f, 0.71f, 0.86f};
    Color groundLight{0.60f, 0.56f, 0.54f};
    Color hazeColor{0.81f, 0.90f, 0.98f};
    float hazeStart = 60;
    float hazeEnd = 700;
    /// For cameras that clear to the sky. Empty: the shader "Sky" as it is.
    Ref<Material> sky;
};

/// A scene's sky, haze and baked light. Of several, the one enabled last counts.
class Atmosphere : public Component, public Air {
public:
    /// They replace sun and sky light. Mid grey leaves a surface's colour as it is.
    std::vector<Ref<Texture>> lightMaps;

    static void Describe(Description<Atmosphere>& d);
    static const Air& Current();
    /// From the newest atmosphere that has one at this index.
    static const Texture* LightMap(int index);

    void OnEnable() override;
    void OnDisable() override;
};

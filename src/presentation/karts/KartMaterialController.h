#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <vector>

class Material;
class Renderer;

/// Tints a kart and its driver for a while, without touching the materials that they share with others.
class KartMaterialController : public Component {
public:
    void Init();
    void ManualLateUpdate() { Init(); }

    void ChangeColor(Color newColor);
    void ResetMaterials();

private:
    struct Tintable {
        Ref<Renderer> renderer;
        Ref<Material> original, copy;
    };

    void Remember(const Ref<Renderer>& renderer);

    std::vector<Tintable> tintables;
    bool init = false;
};

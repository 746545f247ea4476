#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class Material;
class Texture;

/// The light along a track's roads as a camera above it sees it, for the things that move through it: dim in a tunnel,
/// warm under a lantern. Mid grey leaves a colour as it is.
class LightDataAsset : public Asset {
public:
    static void Describe(Description<LightDataAsset>& d);

    /// Does nothing to a material whose shader takes no light data.
    void ApplyTo(Material& material) const;

    /// For what lies further below the camera than `cameraDepth`, and for what is nearer: a road and a bridge over it.
    Ref<Texture> lightData, lightDataFront;
    Vec3 cameraPosition;
    float cameraDepth = 0;
    /// Half the side of the square that it sees.
    float cameraSize = 1;
};

/// Lends the scene's light data to the materials of karts, drivers and props. Many of them are shared with the menus,
/// so it takes the data back when the scene ends.
class LightDataController : public Component {
public:
    static const Ref<LightDataController>& Instance() { return instance; }

    void OnCreate() override { instance = this; }
    void OnDestroy() override;

    /// For all materials that are on a renderer now.
    void SetShaderProperties();
    /// For one that isn't yet. Nothing happens in a scene without light data.
    void Light(const Ref<Material>& material);

private:
    static inline Ref<LightDataController> instance;

    std::vector<Ref<Material>> litMaterials;
};

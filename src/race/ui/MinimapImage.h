#pragma once

#include "engine/interface/SpriteGraphic.h"

class SplineSampler;

/// The track on the minimap: a closed band along its centre line, with the sprite laid across it.
class MinimapImage : public SpriteGraphic {
public:
    static void Describe(Description<MinimapImage>& d);

    void Build(MeshBuilder& mesh) override;

    void SetSpline(const Ref<SplineSampler>& sampler);
    /// A place of the world on the map, from the map's middle.
    Vec2 Project(Vec3 world) const { return world.XZ() * minimapScale; }

    Color minimapColor;
    /// Units of the map for a metre.
    float minimapScale = 0.1f;
    /// Half the band's width, in units of the map.
    float minimapWidth = 0.1f;
    int segments = 150;

private:
    Ref<SplineSampler> splineSampler;
};

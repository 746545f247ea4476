#pragma once

#include "engine/interface/SpriteGraphic.h"

/// Covers its rectangle with the whole texture of its sprite, undistorted; what is too much is cut from both sides.
class FillImage : public SpriteGraphic {
public:
    void Build(MeshBuilder& mesh) override;
};

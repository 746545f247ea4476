#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class Material;

/// Lets the still water of its renderer sway and glitter. The material needs the shader "Water".
class WaterController : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Material> waterMaterial;
    float offsetTimer = 0;
};

/// Lets the water of its renderer run along v: a river, a fall.
class FlowingWaterController : public Component {
public:
    static void Describe(Description<FlowingWaterController>& d);

    void OnStart() override;
    void OnFrame() override;

    /// Pictures a second.
    float speed = 1;

private:
    Ref<Material> waterMaterial;
    float offset = 0;
};

/// Makes flames lick. All fires share a material, so only one of a scene is to control it.
class FireController : public Component {
public:
    static void Describe(Description<FireController>& d);

    void OnStart() override;
    void OnFrame() override;

    bool controlMaterial = false;
    Ref<Material> fireMaterial;
};

/// Moves the picture of a shared material, for all who use it.
class MaterialOffsetScroll : public Component {
public:
    static void Describe(Description<MaterialOffsetScroll>& d);

    void OnFrame() override { UpdateOffset(); }

    void UpdateOffset() const;
    void SetScrollSpeed(Vec2 speed) { scrollSpeed = speed; }

    Ref<Material> material;
    /// Pictures a second.
    Vec2 scrollSpeed;
};

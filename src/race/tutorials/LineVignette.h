#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class Material;
class Shader;

/// Makes the image on its object darken the screen but for a band between two points. What is set shows after
/// `UpdateProperties`.
class LineVignette : public Component {
public:
    static void Describe(Description<LineVignette>& d);

    void OnStart() override;

    /// On the line, and away from it.
    void SetColors(Color near, Color far);
    /// From 0 to 1 over the screen, as is the radius.
    void SetScreenPoints(Vec2 a, Vec2 b);
    void SetWorldPoints(Vec3 a, Vec3 b);
    void SetRadius(float normalizedRadius) { radius = normalizedRadius; }
    void UpdateProperties();

    Ref<Shader> vignetteShader;
    Color colorA = Color::clear;
    Color colorB = Color::black;

private:
    Ref<Material> vignetteMat;
    Vec2 pointA, pointB;
    float radius = 0.15f;
};

/// Keeps the band of the LineVignette beside it between two things of the world.
class VignetteObjectTracker : public Component {
public:
    static void Describe(Description<VignetteObjectTracker>& d);

    void OnFrame() override;

    Ref<Transform> ObjectA, ObjectB;
};

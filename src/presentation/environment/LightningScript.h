#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class LineRenderer;
class Material;

/// A bolt that crackles from its object to a target. Each time it is redrawn it takes another way, and the next cell
/// of its material's picture.
class LightningScript : public Component {
public:
    static void Describe(Description<LightningScript>& d);

    void OnStart() override { Initialize(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

    Ref<SceneObject> target;
    /// Where it ends, in the target's space.
    Vec3 targetOffset;
    Ref<Material> mat;
    int columns = 2, rows = 8;
    float framesPerSecond = 10;
    int points = 5;
    /// How far the points between the ends stray: in metres, or in shares of the length for each point.
    float pointsDisplacement = 0.1f;
    bool distanceBasedDisplacement = true;
    bool zDisplacement = false;
    /// The width.
    float lineScale = 1;

private:
    void Initialize();
    void Redraw();
    void ShowNextCell();

    Ref<LineRenderer> rend;
    int index = 0;
    float frameTimer = 0;
};

#pragma once

#include "engine/interface/Graphic.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Darkens the screen but for one spot, to which a tutorial wants to draw the eye.
class RaceVignette : public Component {
public:
    /// Activates it, and fades it in round that spot.
    void ShowAt(Vec2 position, Vec2 scale);
    /// Its object must have been activated.
    void FadeIn();
    /// Deactivates its object in the end.
    void FadeOut();
    /// `position` runs from 0 to 1 over the screen.
    void SetPositionAndScale(Vec2 position, Vec2 scale);
};

/// The vignette's look: its texture in its rectangle, and the colour of that texture's corner far out on every side.
/// It is one mesh, since separate pieces leave seams where their sizes round to pixels.
class SpotlightGraphic : public Graphic {
public:
    static void Describe(Description<SpotlightGraphic>& d);

    void Build(MeshBuilder& mesh) override;
};

/// Stretches its rectangle, which is anchored in a background of fixed width, to the width of the canvas.
class VignetteHelper : public Component {
public:
    static void Describe(Description<VignetteHelper>& d);

    void OnStart() override { FillScreen(); }
    void FillScreen();

    Ref<RectTransform> canvasRect, backgroundRect;
};

#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class RectTransform;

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

/// Stretches its rectangle, which is anchored in a background of fixed width, to the width of the canvas.
class VignetteHelper : public Component {
public:
    static void Describe(Description<VignetteHelper>& d);

    void OnStart() override { FillScreen(); }
    void FillScreen();

    Ref<RectTransform> canvasRect, backgroundRect;
};

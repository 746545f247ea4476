#pragma once

#include "engine/interface/RectTransform.h"

/// Lets a picture float round an ellipse.
class MenuImageMover : public UiComponent {
public:
    static void Describe(Description<MenuImageMover>& d);

    void OnStart() override;
    void OnFrame() override;

    float xRadius = 10, yRadius = 5;
    /// Radians a second.
    float speed = 10;

private:
    Vec2 originalPosition;
    float timer = 0;
};

/// Slides a picture sideways. With a negative speed it goes on for ever, as a copy of it follows on its right.
class ScrollingBG : public UiComponent {
public:
    static void Describe(Description<ScrollingBG>& d);

    void OnStart() override;
    void OnLateFrame() override;

    /// Units a second.
    float speed = 5;
    /// Children of the picture: its copy, and one that stays where it is on the screen, which may be missing.
    Ref<RectTransform> part2, vignette;

private:
    Vec2 vignetteOrigin;
    float positionX = 0;
};

#pragma once

#include "engine/interface/RectTransform.h"

/// A bar that runs through its parent from left to right, again and again, while something is being waited for.
/// Its anchors are stretched over the parent's width.
class LoopingBar : public UiComponent {
public:
    /// Twice the bar's share of the parent's width.
    float fillWidthNormalized = 0.5f;
    /// Runs a second.
    float speed = 0.5f;

    static void Describe(Description<LoopingBar>& d);

    void OnFrame() override;

private:
    float progress = 0;
};

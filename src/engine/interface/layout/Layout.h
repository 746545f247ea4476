#pragma once

#include "engine/interface/layout/LayoutSource.h"

class RectTransform;

/// Keeps the list of layouts that have to be done anew, and does them: all widths from the top down, then all heights.
class Layout {
public:
    static void MarkChanged(RectTransform& rect);
    static void CatchUp();
    static void Arrange(RectTransform& root);
    static LayoutSize Measure(RectTransform& rect, Axis axis);
    static void Reset();

private:
    static void Arrange(RectTransform& rect, Axis axis);
};

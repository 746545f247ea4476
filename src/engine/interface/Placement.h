#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"

#include <vector>

class Canvas;
class Graphic;

/// A graphic with all that the objects between it and its canvas do to it. Drawing and pointers both go by it.
struct Placement {
    Graphic* graphic = nullptr;
    Matrix toCanvas;
    /// From canvas groups and controls.
    Color tint;
    /// What the masks above leave, in the canvas's space.
    std::optional<Rect> window;
    int order = 0;
    bool blocksPointer = true;

    bool LooksLike(const Placement& other) const;
};

/// Replaces `placements` by the active graphics of a root canvas, from the back to the front.
void GatherPlacements(const Canvas& canvas, std::vector<Placement>& placements);

#pragma once

#include "engine/math/Color.h"
#include "engine/math/Shapes.h"

/// A rectangle on the ground plane by its centre and half sizes: `y` is the world's z.
struct QuadtreeBoundingBox {
    /// What the nodes of trees are drawn in.
    static constexpr Color treeColor{1, 0, 1};

    float x = 0, y = 0, halfWidth = 0, halfHeight = 0;

    static QuadtreeBoundingBox Under(const Box& box) {
        return {box.Centre().x, box.Centre().z, box.Size().x / 2, box.Size().z / 2};
    }

    Vec2 TopRight() const { return {x + halfWidth, y + halfHeight}; }
    Vec2 TopLeft() const { return {x - halfWidth, y + halfHeight}; }
    Vec2 BottomRight() const { return {x + halfWidth, y - halfHeight}; }
    Vec2 BottomLeft() const { return {x - halfWidth, y - halfHeight}; }

    /// Edges count.
    bool Contains(Vec2 point) const;
    QuadtreeBoundingBox Grown(float margin) const { return {x, y, halfWidth + margin, halfHeight + margin}; }
    /// 0 to 3: top right, bottom right, top left, bottom left.
    QuadtreeBoundingBox Quarter(int slot) const;

    void DrawBox(const Color& color) const;
};

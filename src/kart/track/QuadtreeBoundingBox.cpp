/*
 * Tests, splits and draws a ground rectangle; the outline goes round its corners at world height
 * 0.
 */
#include "kart/track/QuadtreeBoundingBox.h"

#include "engine/render/Debug.h"

bool QuadtreeBoundingBox::Contains(Vec2 point) const {
    const Vec2 low = BottomLeft(), high = TopRight();
    return point.x >= low.x && point.x <= high.x && point.y >= low.y && point.y <= high.y;
}

// The order has to match the child numbering in `Quadtree::ChildHolding`. With centre (0, 0) and
// half sizes 8, slot 1 gives centre (4, -4) and half sizes 4.
QuadtreeBoundingBox QuadtreeBoundingBox::Quarter(int slot) const {
    const float width = halfWidth / 2, height = halfHeight / 2;
    return {slot < 2 ? x + width : x - width, slot % 2 == 0 ? y + height : y - height, width, height};
}

void QuadtreeBoundingBox::DrawBox(const Color& color) const {
    Vec2 from = BottomRight();
    for (const Vec2 to : {TopRight(), TopLeft(), BottomLeft(), BottomRight()}) {
        Debug::Line({from.x, 0, from.y}, {to.x, 0, to.y}, color);
        from = to;
    }
}

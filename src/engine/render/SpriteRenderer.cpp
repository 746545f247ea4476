/*
 * Draws a sprite as a quad of two triangles in the object's xy plane. Bounds and Collect both take
 * the quad from LocalRect, in local units, and apply the object's matrix, so the box and the drawn
 * shape agree. Bounds copes with a missing sprite; the other two need one.
 */
#include "engine/render/SpriteRenderer.h"

#include "engine/describe/Description.h"
#include "engine/scene/Transform.h"

void SpriteRenderer::Describe(Description<SpriteRenderer>& d) {
    d.Base<Renderer>();
    d.Field("sprite", &SpriteRenderer::sprite);
    d.Field("color", &SpriteRenderer::color);
}

Box SpriteRenderer::Bounds() const {
    const Rect rect = sprite ? LocalRect() : Rect{};
    return Box{{rect.x, rect.y, 0}, {rect.Max().x, rect.Max().y, 0}}.Transformed(transform->LocalToWorld());
}

void SpriteRenderer::Collect(DrawList& list) {
    const Rect rect = LocalRect();
    const Rect uv = sprite->Uv();
    const auto corner = [&](float x, float y) {
        return ColorVertex{
            {rect.x + x * rect.width, rect.y + y * rect.height, 0}, color, uv.Min() + Scale({x, y}, uv.Size())};
    };
    const std::array vertices{corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)};
    constexpr std::array<std::uint32_t, 6> indices{0, 1, 2, 0, 2, 3};

    Triangles triangles = TrianglesOf(vertices, indices);
    triangles.toWorld = transform->LocalToWorld();
    triangles.decal = true;
    list.Add(triangles);
}

// The pivot is a share of the padded size, but the quad covers `area` alone. For an 80 x 80 area
// with padding 10 all round, pivot 0.5 and 100 pixels per unit, `corner` is 10 - 50 = -40, and the
// quad runs from -0.4 to 0.4.
Rect SpriteRenderer::LocalRect() const {
    const Vec2 corner = Vec2{sprite->padding.x, sprite->padding.y} - Scale(sprite->pivot, sprite->Size());
    return Rect::Between(corner / sprite->pixelsPerUnit, (corner + sprite->area.Size()) / sprite->pixelsPerUnit);
}

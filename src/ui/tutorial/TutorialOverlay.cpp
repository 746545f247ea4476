/*
 * Draws a dark frame around a hole as two rings of quads: one from the overlay's rectangle to the
 * hole, one from the hole's edge inwards for the soft border. Build stores the hole it used in
 * builtHole. OnLateFrame measures the hole again and asks for a new mesh only when the two differ.
 */
#include "ui/tutorial/TutorialOverlay.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

#include <array>

namespace {

/// Four lines across and four up, which part an area into nine cells.
struct NineCells {
    std::array<float, 4> x{}, y{};

    NineCells() = default;
    NineCells(const Rect& outer, const Rect& inner)
        : x{outer.Min().x, inner.Min().x, inner.Max().x, outer.Max().x},
          y{outer.Min().y, inner.Min().y, inner.Max().y, outer.Max().y} {}

    // Column and row run from 0 to 2, because the cell also reads the line after its own.
    Rect Cell(int column, int row) const { return {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]}; }
};

// The same column and row pick the place and the piece of texture, so both grids must list their
// lines in the same order.
void AddAllButMiddle(MeshBuilder& mesh, const NineCells& places, const NineCells& uvs, Color32 color) {
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (row != 1 || column != 1)
                mesh.AddQuad(places.Cell(column, row), color, uvs.Cell(column, row));
}

Rect UvInsideBorder(const Sprite& sprite) {
    const Rect uv = sprite.Uv();
    // The border is in pixels: 16 of them, on a sprite 64 pixels wide that spans 0.5 of the
    // texture, move the edge by 0.125.
    const Vec2 perPixel{uv.Size().x / sprite.area.Size().x, uv.Size().y / sprite.area.Size().y};
    return Rect::Between(uv.Min() + Scale(Vec2{sprite.border.x, sprite.border.y}, perPixel),
                         uv.Max() - Scale(Vec2{sprite.border.z, sprite.border.w}, perPixel));
}

} // namespace

void TutorialOverlay::Describe(Description<TutorialOverlay>& d) {
    d.Base<Graphic>();
    d.Field("sprite", &TutorialOverlay::sprite);
    d.Field("holeRect", &TutorialOverlay::holeRect);
    d.Field("padding", &TutorialOverlay::padding);
}

Ref<Texture> TutorialOverlay::GetTexture() const {
    return sprite ? sprite->texture : Graphic::GetTexture();
}

void TutorialOverlay::Build(MeshBuilder& mesh) {
    if (!holeRect)
        return;
    builtHole = Hole();
    // Half the hole is the limit, or the opening would turn inside out: a hole 12 wide with a
    // padding of 10 gets edges of 6.
    const Vec2 edge = Min(Vec2{padding, padding}, builtHole.Size() / 2);
    const Rect open = Rect::Between(builtHole.Min() + edge, builtHole.Max() - edge);
    const Rect uv = sprite ? sprite->Uv() : Rect{};
    // With the same rectangle as outer and inner, the outer texture cells have no width or no
    // height, so this ring repeats the sprite's outermost rim.
    AddAllButMiddle(mesh, {PixelRect(), builtHole}, {uv, uv}, GetColor());
    AddAllButMiddle(mesh, {builtHole, open}, {uv, sprite ? UvInsideBorder(*sprite) : uv}, GetColor());
}

void TutorialOverlay::OnLateFrame() {
    if (holeRect && Hole() != builtHole)
        MarkChanged();
}

Rect TutorialOverlay::Hole() const {
    const Rect area = PixelRect();
    // Clamping shrinks a hole that lies wholly outside to nothing at the overlay's edge, which
    // keeps the outer ring within the rectangle.
    const auto within = [&](Vec3 corner) {
        const Vec3 local = transform->ToLocal(corner);
        return Max(area.Min(), Min(Vec2{local.x, local.y}, area.Max()));
    };
    const std::array<Vec3, 4> corners = holeRect->WorldCorners();
    return Rect::Between(within(corners[0]), within(corners[2]));
}

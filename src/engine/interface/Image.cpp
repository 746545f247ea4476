/*
 * Builds an image's mesh in steps: a plain, simple or sliced shape over the shown area, then the
 * cut to the filled share, then the slant. The straight fill directions need a single cut, while
 * the round ones go through `CutToSector`.
 */
#include "engine/interface/Image.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

namespace {

/// Keeps the share `fill` of a turn round `centre`, from the top. `sense` is 1 for clockwise and -1 against it.
void CutToSector(MeshBuilder& mesh, Vec2 centre, float fill, float sense) {
    // Clockwise, this keeps the right half, and `beforeEnd` the half turn that ends at `angle`. At
    // a fill of 0.25 that is (0, 1), the upper half, so both leave the upper right quarter.
    const Vec2 firstHalf{sense, 0};
    const float angle = 2 * pi * fill;
    const Vec2 beforeEnd{-sense * std::cos(angle), std::sin(angle)};
    const auto keep = [centre](MeshBuilder& cut, Vec2 side) { cut.Cut(side, Dot(centre, side)); };

    if (fill <= 0.5f) {
        keep(mesh, firstHalf);
        keep(mesh, beforeEnd);
        return;
    }
    // Past half a turn two cuts of one mesh would keep too little. At 0.75 the whole right half is
    // joined by the lower left quarter. The copy is taken before `mesh` is cut and emptied at the
    // end for the next call.
    static MeshBuilder secondHalf;
    secondHalf.Append(mesh);
    keep(secondHalf, -firstHalf);
    keep(secondHalf, beforeEnd);
    keep(mesh, firstHalf);
    mesh.Append(secondHalf);
    secondHalf.Clear();
}

} // namespace

void Image::Describe(Description<Image>& d) {
    d.Base<SpriteGraphic>();
    d.Field("kind", &Image::kind);
    d.Field("fill", &Image::fill);
    d.Field("fillDirection", &Image::fillDirection);
    d.Field("keepAspect", &Image::keepAspect);
    d.Field("borderScale", &Image::borderScale);
    d.Field("slant", &Image::slant);
    d.Method("SetFill", &Image::SetFill);
}

void Image::SetFill(float share) {
    if (std::exchange(fill, Clamp01(share)) != Clamp01(share))
        MarkChanged();
}

void Image::Build(MeshBuilder& mesh) {
    if (kind == Kind::Filled && Fill() <= 0)
        return;
    const Rect area = ShownArea();
    if (!ActiveSprite())
        mesh.AddQuad(area, GetColor());
    else if (IsSliced())
        AddSliced(mesh, area, FitBorder(NativeBorder() * borderScale, area.Size()), NativePadding());
    else
        AddSimple(mesh, area);

    if (kind == Kind::Filled && Fill() < 1)
        CutToFill(mesh, area);
    // Done after the cut, so that the cut edge leans too. At 45 degrees a vertex 10 above the
    // middle moves 10 to the right.
    if (slant != 0) {
        const float lean = std::tan(slant * degreesToRadians);
        for (Vec3& position : mesh.positions)
            position.x += (position.y - area.Centre().y) * lean;
    }
}

Rect Image::ShownArea() const {
    const Rect area = PixelRect();
    if (!keepAspect || !ActiveSprite())
        return area;
    const Vec2 native = NativeSize();
    // The smaller ratio fits both ways: 100 by 50 in 200 by 200 grows by 2, not 4.
    const Vec2 size = native * std::min(area.width / native.x, area.height / native.y);
    return Rect::Between(area.Centre() - size / 2, area.Centre() + size / 2);
}

void Image::CutToFill(MeshBuilder& mesh, const Rect& area) const {
    const Vec2 filled = area.Size() * Fill();
    switch (fillDirection) {
    case FillDirection::Right:
        // From 0 to 100 with a fill of 0.3, this keeps x up to 30.
        return mesh.Cut({-1, 0}, -(area.x + filled.x));
    case FillDirection::Left:
        return mesh.Cut({1, 0}, area.Max().x - filled.x);
    case FillDirection::Up:
        return mesh.Cut({0, -1}, -(area.y + filled.y));
    case FillDirection::Down:
        return mesh.Cut({0, 1}, area.Max().y - filled.y);
    case FillDirection::Clockwise:
        return CutToSector(mesh, area.Centre(), Fill(), 1);
    case FillDirection::CounterClockwise:
        return CutToSector(mesh, area.Centre(), Fill(), -1);
    }
}

/*
 * Builds an image's mesh in one of three ways: as a plain graphic when there is no sprite, as one
 * simple picture, or as nine slices. For the slices the border is either the native one times
 * `borderScale`, or derived from the image's size.
 */
#include "core/widgets/MyNineSliceImage.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void MyNineSliceImage::Describe(Description<MyNineSliceImage>& d) {
    d.Base<SpriteGraphic>();
    d.Field("kind", &MyNineSliceImage::type);
    d.Field("zeroPadding", &MyNineSliceImage::zeroPadding);
    d.Field("automaticBorderScale", &MyNineSliceImage::automaticBorderScale);
    d.Field("borderScale", &MyNineSliceImage::borderScale);
    d.Field("fillCenter", &MyNineSliceImage::fillCenter);
}

void MyNineSliceImage::SetType(Type newType) {
    type = newType;
    MarkChanged();
    GetRect().MarkLayoutChanged();
}

void MyNineSliceImage::SetFillCenter(bool fill) {
    fillCenter = fill;
    MarkChanged();
}

void MyNineSliceImage::Build(MeshBuilder& mesh) {
    const Rect area = PixelRect();
    if (!ActiveSprite()) {
        Graphic::Build(mesh);
    } else if (!IsSliced()) {
        AddSimple(mesh, area);
    } else {
        const Vec4 border =
            automaticBorderScale ? AutomaticBorder(area.Size()) : FitBorder(NativeBorder() * borderScale, area.Size());
        AddSliced(mesh, area, border, zeroPadding ? Vec4{} : NativePadding(), fillCenter);
    }
}

Vec4 MyNineSliceImage::AutomaticBorder(Vec2 size) const {
    const Vec4 border = NativeBorder();
    const Vec2 spriteSize = NativeSize();
    const Vec2 borders{border.x + border.z, border.y + border.w};
    // An axis without borders is measured by the sprite itself, which avoids dividing by zero.
    const auto room = [&](int axis) { return size[axis] / (borders[axis] != 0 ? borders[axis] : spriteSize[axis]); };
    const int tighterAxis = room(0) < room(1) ? 0 : 1;
    // A 100x50 sprite with borders of 10, shown at 300x100, has room 15 and 5, so the height
    // decides and the borders double to 20.
    return border * (size[tighterAxis] / spriteSize[tighterAxis]);
}

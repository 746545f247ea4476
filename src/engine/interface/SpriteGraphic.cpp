/*
 * Turns the active sprite into quads, layout sizes and an answer to whether a pointer hits it.
 * Sliced drawing and AlphaAt cut each axis at four lines, once in the rectangle and once in the
 * texture. Both setters end in ReplaceSprite, which drops the decoded pixels and marks mesh and
 * layout as changed. The Native and Add methods read the active sprite unchecked, so callers must
 * test for one first.
 */
#include "engine/interface/SpriteGraphic.h"

#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/render/Picture.h"
#include "engine/render/Sprite.h"

namespace {

constexpr float referencePixelsPerUnit = 100;

/// The four lines along one axis that cut an area into borders and centre.
using Slices = std::array<float, 4>;

// The outer lines are moved in by the padding, the inner ones by the borders. An area from 0 to
// 200 with borders of 20 and 30 and no padding gives 0, 20, 170, 200. The lines are in order only
// while the borders fit.
Slices SlicesOf(const Rect& area, int axis, Vec4 border, Vec4 padding = {}) {
    const float min = area.Min()[axis];
    const float max = area.Max()[axis];
    if (axis == 0)
        return {min + padding.x, min + border.x, max - border.z, max - padding.z};
    return {min + padding.y, min + border.y, max - border.w, max - padding.w};
}

Rect CellOf(const Slices& across, const Slices& up, int column, int row) {
    return Rect::Between({across[column], up[row]}, {across[column + 1], up[row + 1]});
}

/// Borders count from the edge of the whole sprite, its padding included.
Slices TextureSlicesOf(const Sprite& sprite, int axis) {
    // The sprite's area leaves out the padding, so it is added back here. With area.x 10, a left
    // padding of 2 and a left border of 8, the whole begins at 8 and the first two lines fall at
    // 10 and 16.
    const Rect whole{sprite.area.x - sprite.padding.x, sprite.area.y - sprite.padding.y, sprite.Size().x,
                     sprite.Size().y};
    return SlicesOf(whole, axis, sprite.border, sprite.padding);
}

// Keeps the value's share of the slice it lies in. From 0, 20, 170, 200 to 0, 10, 20, 30, a value
// of 95 is halfway through the middle and becomes 15.
float Remap(float value, const Slices& from, const Slices& to) {
    const int slice = value < from[1] ? 0 : value < from[2] ? 1 : 2;
    return Lerp(to[slice], to[slice + 1], InverseLerp(from[slice], from[slice + 1], value));
}

} // namespace

void SpriteGraphic::Describe(Description<SpriteGraphic>& d) {
    d.Base<Graphic>();
    d.Field("sprite", &SpriteGraphic::sprite);
    d.Field("alphaHitTestMinimumThreshold", &SpriteGraphic::alphaHitTestMinimumThreshold);
}

void SpriteGraphic::SetSprite(Ref<Sprite> picture) {
    ReplaceSprite(sprite, std::move(picture));
}

void SpriteGraphic::SetOverrideSprite(Ref<Sprite> picture) {
    ReplaceSprite(overrideSprite, std::move(picture));
}

float SpriteGraphic::PixelsPerUnit() const {
    return ActiveSprite() ? ActiveSprite()->pixelsPerUnit / referencePixelsPerUnit : 1;
}

bool SpriteGraphic::HasBorder() const {
    return ActiveSprite() && ActiveSprite()->border != Vec4{};
}

void SpriteGraphic::SetNativeSize() {
    if (!ActiveSprite())
        return;
    // Once the anchors are together, the size delta is the whole size.
    GetRect().SetAnchorMax(GetRect().AnchorMin());
    GetRect().SetSizeDelta(NativeSize());
}

Ref<Texture> SpriteGraphic::GetTexture() const {
    return ActiveSprite() ? ActiveSprite()->texture : Graphic::GetTexture();
}

// The rectangle is asked first and a threshold of 0 ends the test, so pixels are looked up only
// for points that need them.
bool SpriteGraphic::IsHit(Vec2 point) const {
    return Graphic::IsHit(point) &&
           (alphaHitTestMinimumThreshold <= 0 || AlphaAt(point) >= alphaHitTestMinimumThreshold);
}

LayoutSize SpriteGraphic::Measure(Axis axis) {
    if (!ActiveSprite())
        return {};
    const Vec4 border = NativeBorder();
    // A sliced sprite asks only for room for its borders: 12 on the left and 12 on the right
    // prefer a width of 24, however wide the sprite is.
    const Vec2 size = IsSliced() ? Vec2{border.x + border.z, border.y + border.w} : NativeSize();
    return {.preferred = size[IndexOf(axis)]};
}

Vec2 SpriteGraphic::NativeSize() const {
    return ActiveSprite()->Size() / PixelsPerUnit();
}

Vec4 SpriteGraphic::NativeBorder() const {
    return ActiveSprite()->border / PixelsPerUnit();
}

Vec4 SpriteGraphic::NativePadding() const {
    return ActiveSprite()->padding / PixelsPerUnit();
}

void SpriteGraphic::AddSimple(MeshBuilder& mesh, const Rect& area) const {
    const Sprite& shown = *ActiveSprite();
    const Vec2 stretch{area.width / shown.Size().x, area.height / shown.Size().y};
    // Padding is stretched with the sprite: 10 of 100 pixels become 20 units in an area 200 wide.
    const Vec2 min = area.Min() + Scale({shown.padding.x, shown.padding.y}, stretch);
    const Vec2 max = area.Max() - Scale({shown.padding.z, shown.padding.w}, stretch);
    mesh.AddQuad(Rect::Between(min, max), GetColor(), shown.Uv());
}

void SpriteGraphic::AddSliced(MeshBuilder& mesh, const Rect& area, Vec4 border, Vec4 padding, bool withCentre) const {
    const Sprite& shown = *ActiveSprite();
    const Vec2 textureSize = shown.texture ? shown.texture->Size() : Vec2::one;
    const Slices across = SlicesOf(area, 0, border, padding);
    const Slices up = SlicesOf(area, 1, border, padding);
    Slices u = TextureSlicesOf(shown, 0);
    Slices v = TextureSlicesOf(shown, 1);
    for (int i = 0; i < 4; ++i) {
        u[i] /= textureSize.x;
        v[i] /= textureSize.y;
    }
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row)
            if (withCentre || column != 1 || row != 1)
                mesh.AddQuad(CellOf(across, up, column, row), GetColor(), CellOf(u, v, column, row));
}

// Both borders of an axis shrink by the same factor: 30 and 50 in a room of 40 become 15 and 25.
// The test for 0 prevents a division by zero when the room is negative.
Vec4 SpriteGraphic::FitBorder(Vec4 border, Vec2 size) {
    const auto share = [](float borders, float room) { return borders > room && borders != 0 ? room / borders : 1; };
    const float across = share(border.x + border.z, size.x);
    const float up = share(border.y + border.w, size.y);
    return {border.x * across, border.y * up, border.z * across, border.w * up};
}

void SpriteGraphic::ReplaceSprite(Ref<Sprite>& slot, Ref<Sprite> picture) {
    if (slot == picture)
        return;
    slot = std::move(picture);
    // These pixels came from the former sprite's texture, and AlphaAt decodes again only when
    // there are none.
    pixels.reset();
    MarkChanged();
    GetRect().MarkLayoutChanged();
}

float SpriteGraphic::AlphaAt(Vec2 point) const {
    const Ref<Sprite>& shown = ActiveSprite();
    if (!shown || !shown->texture || shown->texture->path.empty())
        return 1;
    if (!pixels)
        pixels = std::make_shared<Picture>(Picture::Decode(Content::ReadBytes(shown->texture->path)));

    const Rect area = GetRect().Local();
    const Vec4 border = IsSliced() ? FitBorder(NativeBorder(), area.Size()) : Vec4{};
    const auto texel = [&](int axis, int count) {
        Slices inTexture = TextureSlicesOf(*shown, axis);
        if (!IsSliced())
            inTexture = SlicesOf(shown->area, axis, {});
        // A point on the far edge can map to one texel too many: 64 in a texture 64 wide is held
        // to 63.
        return Clamp(FloorToInt(Remap(point[axis], SlicesOf(area, axis, border), inTexture)), 0, count - 1);
    };
    return Color(pixels->At(texel(0, pixels->width), texel(1, pixels->height))).a;
}

/*
 * Draws one quad whose texture coordinates are narrowed around the middle until their aspect
 * matches the rectangle's.
 */
#include "core/widgets/FillImage.h"

#include "engine/render/Sprite.h"

void FillImage::Build(MeshBuilder& mesh) {
    const Rect area = PixelRect();
    if (!ActiveSprite() || area.width <= 0 || area.height <= 0) {
        Graphic::Build(mesh);
        return;
    }
    const float spriteAspect = NativeSize().x / NativeSize().y;
    const float areaAspect = area.width / area.height;
    // A square sprite in a 200 by 100 area shows its full width and heights 0.25 to 0.75.
    const Vec2 seen =
        areaAspect > spriteAspect ? Vec2{1, spriteAspect / areaAspect} : Vec2{areaAspect / spriteAspect, 1};
    mesh.AddQuad(area, GetColor(), Rect::Between((Vec2::one - seen) / 2, (Vec2::one + seen) / 2));
}

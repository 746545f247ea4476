#pragma once

#include "engine/math/Shapes.h"
#include "engine/render/Texture.h"

/// An area of a texture, for images and sprite renderers. "Ui/Star.png" is the whole picture. A file or an inline
/// object says more: {"type": "Sprite", "texture": "Ui/Plate.png", "border": [24, 24, 24, 24]}.
class Sprite : public Asset {
public:
    Ref<Texture> texture;
    /// In pixels from the texture's lower left; all of it if left out.
    Rect area;
    /// Left, bottom, right and top, in pixels: the rim that keeps its size when sliced.
    Vec4 border;
    /// Left, bottom, right and top, in pixels: the transparent rim that was cut off `area`.
    Vec4 padding;
    Vec2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 100;

    static void Describe(Description<Sprite>& d);
    static Ref<Sprite> Import(const std::string& path);
    static Ref<Sprite> Create(const Ref<Texture>& texture, Rect area = {});
    void OnFieldsRead() override;

    /// In pixels, with the padding.
    Vec2 Size() const { return area.Size() + Vec2{padding.x + padding.z, padding.y + padding.w}; }
    /// `area` from 0 to 1.
    Rect Uv() const;
};

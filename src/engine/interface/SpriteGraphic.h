#pragma once

#include "engine/interface/Graphic.h"

class Sprite;
struct Picture;

/// What all graphics share that show a sprite. In content: {"sprite", "alphaHitTestMinimumThreshold"}.
class SpriteGraphic : public Graphic, public LayoutSource {
public:
    /// Above 0, a pointer goes through where the sprite is less opaque than this.
    float alphaHitTestMinimumThreshold = 0;

    static void Describe(Description<SpriteGraphic>& d);

    const Ref<Sprite>& GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> picture);
    /// Shown in place of the sprite for as long as it is set.
    void SetOverrideSprite(Ref<Sprite> picture);
    const Ref<Sprite>& ActiveSprite() const { return overrideSprite ? overrideSprite : sprite; }

    /// Pixels of the sprite for one unit of the canvas.
    float PixelsPerUnit() const;
    bool HasBorder() const;
    /// Draws the anchors together and takes the sprite's own size.
    void SetNativeSize();

    Ref<Texture> GetTexture() const override;
    bool IsHit(Vec2 point) const override;
    LayoutSize Measure(Axis axis) override;

protected:
    virtual bool IsSliced() const { return false; }
    // These need a sprite. Borders and paddings are left, bottom, right and top, in units of the canvas.
    Vec2 NativeSize() const;
    Vec4 NativeBorder() const;
    Vec4 NativePadding() const;
    void AddSimple(MeshBuilder& mesh, const Rect& area) const;
    void AddSliced(MeshBuilder& mesh, const Rect& area, Vec4 border, Vec4 padding, bool withCentre = true) const;
    /// Shrinks the two borders of each axis on which they don't fit.
    static Vec4 FitBorder(Vec4 border, Vec2 size);

private:
    void ReplaceSprite(Ref<Sprite>& slot, Ref<Sprite> picture);
    float AlphaAt(Vec2 point) const;

    Ref<Sprite> sprite;
    Ref<Sprite> overrideSprite;
    /// Textures keep no pixels, so they are read from the file when a pointer first needs them.
    mutable std::shared_ptr<const Picture> pixels;
};

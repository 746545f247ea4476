/*
 * Declares a renderer whose sprite may be missing: IsEmpty, Bounds and OwnTexture test for that,
 * while Collect and LocalRect rely on its being set.
 */
#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/Sprite.h"

/// Draws a sprite in its object's xy plane.
class SpriteRenderer : public Renderer {
public:
    Ref<Sprite> sprite;
    Color color;

    static void Describe(Description<SpriteRenderer>& d);

    Box Bounds() const override;

protected:
    bool IsEmpty() const override { return !sprite || color.a <= 0; }
    void Collect(DrawList& list) override;
    Ref<Texture> OwnTexture() const override { return sprite ? sprite->texture : nullptr; }

private:
    Rect LocalRect() const;
};

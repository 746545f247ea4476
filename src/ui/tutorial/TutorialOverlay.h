#pragma once

#include "engine/interface/Graphic.h"

class Sprite;

/// Darkens its rectangle but for a hole, which it follows. The sprite's rim is the darkness, and its border the hole's
/// soft edge.
class TutorialOverlay : public Graphic {
public:
    static void Describe(Description<TutorialOverlay>& d);

    Ref<Texture> GetTexture() const override;
    void Build(MeshBuilder& mesh) override;
    void OnLateFrame() override;

    Ref<Sprite> sprite;
    /// Without one nothing is drawn.
    Ref<RectTransform> holeRect;
    /// The width of the soft edge, which lies inside the hole.
    float padding = 10;

private:
    /// In the overlay's own space, and not beyond it.
    Rect Hole() const;

    Rect builtHole;
};

#pragma once

#include "engine/interface/RectTransform.h"

class Image;

/// Lets two shines run round its rectangle, opposite each other. They are fastest, longest and brightest in the middle
/// of an edge.
class RectShineEffectController : public UiComponent {
public:
    Ref<RectTransform> imageARect;
    Ref<RectTransform> imageBRect;
    float minScale = 0.2f;
    float maxScale = 1.5f;
    float minAlpha = 0.1f;
    float maxAlpha = 0.9f;
    float speed = 50;
    /// How far outside the rectangle they run.
    float offset = 0;

    static void Describe(Description<RectShineEffectController>& d);

    void OnStart() override;
    void OnLateFrame() override;

private:
    void Reset();
    void PlaceBoth(Vec2 position, Vec3 scale);

    Ref<Image> imageA;
    Ref<Image> imageB;
    /// The upper right corner of their way.
    Vec2 corner;
};

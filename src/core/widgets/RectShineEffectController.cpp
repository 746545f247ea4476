/*
 * Moves two images along the edges of a rectangle, with B at the negated position of A. `OnStart`
 * fixes the path and looks up the images; each late frame then moves A and derives scale and alpha
 * from its place on the edge. A itself only runs along the top and down the right side, while B
 * covers the bottom and the left.
 */
#include "core/widgets/RectShineEffectController.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void RectShineEffectController::Describe(Description<RectShineEffectController>& d) {
    d.Field("imageARect", &RectShineEffectController::imageARect);
    d.Field("imageBRect", &RectShineEffectController::imageBRect);
    d.Field("minScale", &RectShineEffectController::minScale);
    d.Field("maxScale", &RectShineEffectController::maxScale);
    d.Field("minAlpha", &RectShineEffectController::minAlpha);
    d.Field("maxAlpha", &RectShineEffectController::maxAlpha);
    d.Field("speed", &RectShineEffectController::speed);
    d.Field("offset", &RectShineEffectController::offset);
}

void RectShineEffectController::OnStart() {
    corner = GetRect().SizeDelta() / 2 + Vec2::one * offset;
    imageA = imageARect->Get<Image>();
    imageB = imageBRect->Get<Image>();
    Reset();
}

void RectShineEffectController::OnLateFrame() {
    // There is no way to run along, and dividing by its length would lose the shines for good.
    if (corner.x <= 0 || corner.y <= 0)
        return;
    // Past the lower right corner A jumps to the upper left, where B has just arrived, so the two
    // trade places and the round goes on.
    if (imageARect->AnchoredPosition().y < -corner.y)
        Reset();

    Vec2 position = imageARect->AnchoredPosition();
    const int along = position.x < corner.x ? 0 : 1;
    const int across = 1 - along;
    // This is 1 in the middle of an edge and 0 at its corners. It reads `position` at each call,
    // so scale and alpha follow the place after the step.
    const auto nearnessToMiddle = [&] { return (corner[along] - std::abs(position[along])) / corner[along]; };
    // The added 1 keeps a shine moving at a corner: a `speed` of 50 gives 50 units a second there
    // and 100 in the middle.
    position[along] += (along == 0 ? speed : -speed) * Time::Delta() * (nearnessToMiddle() + 1);
    position[across] = corner[across];

    Vec3 scale{minScale, minScale, 1};
    scale[along] = LerpUnclamped(minScale, maxScale, nearnessToMiddle());
    PlaceBoth(position, scale);
    imageA->SetAlpha(LerpUnclamped(minAlpha, maxAlpha, nearnessToMiddle()));
    imageB->SetColor(imageA->GetColor());
}

void RectShineEffectController::Reset() {
    PlaceBoth({-corner.x, corner.y}, Vec3::one * minScale);
}

void RectShineEffectController::PlaceBoth(Vec2 position, Vec3 scale) {
    imageARect->SetAnchoredPosition(position);
    imageBRect->SetAnchoredPosition(-position);
    imageARect->SetLocalScale(scale);
    imageBRect->SetLocalScale(scale);
}

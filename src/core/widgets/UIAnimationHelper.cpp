/*
 * Moves a transform each frame, either round a circle or by spinning and swinging it. `OnStart`
 * records the start position, which is the circle's centre and the default middle of the swing.
 * `PositionOf` and `MoveTo` both use the anchored position for a `RectTransform` and the local one
 * otherwise, so reading and writing agree.
 */
#include "core/widgets/UIAnimationHelper.h"

#include "engine/describe/Description.h"
#include "engine/interface/RectTransform.h"
#include "engine/time/Time.h"

namespace {

Vec2 PositionOf(const Ref<Transform>& transform) {
    const Ref<RectTransform> rect = transform.As<RectTransform>();
    return rect ? rect->AnchoredPosition() : transform->LocalPosition().XY();
}

} // namespace

void UIAnimationHelper::Describe(Description<UIAnimationHelper>& d) {
    d.Field("rotateAnglePerSecond", &UIAnimationHelper::rotateAnglePerSecond);
    d.Field("moveSpeed", &UIAnimationHelper::moveSpeed);
    d.Field("moveVector", &UIAnimationHelper::moveVector);
    d.Field("referenceTransform", &UIAnimationHelper::referenceTransform);
    d.Field("circleMove", &UIAnimationHelper::circleMove);
    d.Field("radius", &UIAnimationHelper::radius);
    d.Field("angle", &UIAnimationHelper::angle);
}

void UIAnimationHelper::OnStart() {
    startPosition = PositionOf(transform);
}

void UIAnimationHelper::OnFrame() {
    if (circleMove) {
        angle += rotateAnglePerSecond * Time::Delta();
        // Angle 0 is to the right of the centre and 90 above it, so a positive rate runs
        // anticlockwise.
        MoveTo(startPosition + Vec2{std::cos(angle * degreesToRadians), std::sin(angle * degreesToRadians)} * radius);
        return;
    }
    // Normalising keeps rounding errors from building up over many frames of multiplying.
    if (rotateAnglePerSecond != 0)
        transform->SetLocalRotation(
            Normalise(transform->LocalRotation() * AngleAxis(rotateAnglePerSecond, Vec3::back)));
    if (moveSpeed != 0 && moveVector != Vec2::zero) {
        const Vec2 middle = referenceTransform ? PositionOf(referenceTransform) : startPosition;
        // The sine swings as far as `moveVector` to either side. It follows the clock, not a
        // stored phase, so objects with equal `moveSpeed` swing in step.
        MoveTo(middle + moveVector * static_cast<float>(std::sin(Time::Now() * moveSpeed)));
    }
}

void UIAnimationHelper::MoveTo(Vec2 position) {
    if (const Ref<RectTransform> rect = transform.As<RectTransform>())
        rect->SetAnchoredPosition(position);
    else
        transform->SetLocalPosition({position.x, position.y, transform->LocalPosition().z});
}

/*
 * Eases transforms towards a point that swings on a sine around their origins. OnEnable records
 * those origins, OnFrame moves relative to them, and OnDisable puts them back, so a pause in
 * mid-swing leaves no offset behind.
 */
#include "core/widgets/FloatAnimation.h"

#include "engine/describe/Description.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"

void FloatAnimation::AnimationTransform::Describe(Description<AnimationTransform>& d) {
    d.Field("AnimationRoot", &AnimationTransform::AnimationRoot);
}

void FloatAnimation::Describe(Description<FloatAnimation>& d) {
    d.Field("animationRoot", &FloatAnimation::animationRoot);
    d.Field("animations", &FloatAnimation::animations);
    d.Field("animationAmount", &FloatAnimation::animationAmount);
    d.Field("animationSpeed", &FloatAnimation::animationSpeed);
}

// The visitor gets the stored origin itself, which lets OnEnable write it. Entries without a
// transform are skipped.
template<class F>
void FloatAnimation::ForEachAnimated(F visit) {
    if (animations.empty() && animationRoot)
        visit(*animationRoot, animationRootOrigin);
    for (AnimationTransform& entry : animations)
        if (entry.AnimationRoot)
            visit(*entry.AnimationRoot, entry.AnimationRootOrigin);
}

// Leaves the recorded origins alone: while the component is enabled, the next frames ease the
// transforms back towards them.
void FloatAnimation::ResetPositions() {
    if (!animations.empty())
        ForEachAnimated([](Transform& animated, Vec3) { animated.SetLocalPosition(Vec3::zero); });
}

void FloatAnimation::OnEnable() {
    ForEachAnimated([](const Transform& animated, Vec3& origin) { origin = animated.LocalPosition(); });
}

void FloatAnimation::OnFrame() {
    const Vec3 lift = Vec3::up * static_cast<float>(std::sin(Time::Now() * animationSpeed)) * animationAmount;
    // At speed 1 and 60 frames a second this closes about a sixth of the remaining distance each
    // frame.
    const float share = Time::Delta() * animationSpeed * 10;
    ForEachAnimated([&](Transform& animated, Vec3 origin) {
        animated.SetLocalPosition(Lerp(animated.LocalPosition(), origin + lift, share));
    });
}

void FloatAnimation::OnDisable() {
    ForEachAnimated([](Transform& animated, Vec3 origin) { animated.SetLocalPosition(origin); });
}

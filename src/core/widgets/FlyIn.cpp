/*
 * Creates the icons and gives each its own tweens: a burst to a random pose on the ring, a wait,
 * the flight to the target, then arrival and destruction. Everything after the burst runs from a
 * sequence that holds copies, so it doesn't need the FlyIn any more. The shared list of flying
 * icons serves only IsAnyFlying and is pruned when it is asked or added to.
 */
#include "core/widgets/FlyIn.h"

#include "engine/animation/Tween.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float pauseOnRing = 0.5f;
constexpr float longestStagger = 0.1f;
constexpr float largestTilt = 30;

/// Those that have landed read as empty.
std::vector<Ref<SceneObject>> flying;

struct Pose {
    Vec3 position, scale, angles;
};

void TweenTo(const Ref<SceneObject>& icon, const Pose& pose, const FlyIn::Phase& phase) {
    Tween::Move(icon, pose.position, phase.move.seconds, phase.move.ease);
    Tween::Scale(icon, pose.scale, phase.scale.seconds, phase.scale.ease);
    Tween::Rotate(icon, pose.angles, phase.rotate.seconds, phase.rotate.ease);
}

/// Each icon has its own sector of the ring, and strays from its middle.
Pose PoseOnRing(const FlyIn& flyIn, int index, Vec3 ownScale) {
    Random& random = Random::looks;
    // With 8 icons a sector spans 45 degrees, and icon 0 lands within 22.5 degrees of straight up.
    const float angle = 2 * pi * (float(index) + random.Float(-0.5f, 0.5f)) / float(flyIn.count);
    // Positions are in the world, so the radius is converted by the parent's scale.
    const float radius = random.Float(flyIn.radius.least, flyIn.radius.most) * flyIn.parent->transform->WorldScale().x;
    return {flyIn.from + Vec3{std::sin(angle), std::cos(angle), 0} * radius,
            ownScale * random.Float(flyIn.peakScale.least, flyIn.peakScale.most),
            {0, 0, random.Float(-largestTilt, largestTilt)}};
}

} // namespace

void FlyIn::Motion::Describe(Description<Motion>& d) {
    d.Field("ease", &Motion::ease);
    d.Field("seconds", &Motion::seconds);
}

void FlyIn::Phase::Describe(Description<Phase>& d) {
    d.Field("scale", &Phase::scale);
    d.Field("rotate", &Phase::rotate);
    d.Field("move", &Phase::move);
}

bool FlyIn::IsAnyFlying() {
    std::erase(flying, nullptr);
    return !flying.empty();
}

void FlyIn::Play() const {
    std::erase(flying, nullptr);
    float stagger = 0;
    for (int i = 0; i < count; ++i) {
        const Ref<SceneObject> made = SceneObject::Create(icon, parent);
        made->transform->SetPosition(from);
        flying.push_back(made);
        if (onMade)
            onMade(*made);
        // Read after onMade, so that a size set by the callback is the one the icon arrives in.
        const Vec3 ownScale = made->transform->LocalScale();
        if (beginsUnseen)
            made->transform->SetLocalScale(Vec3::zero);

        // The target is looked up when the flight begins, so one that has moved meanwhile is still
        // hit. Without a target the icon waits on the ring until it is destroyed.
        const auto fly = [made, ownScale, target = target, flight = flight] {
            if (made && target)
                TweenTo(made, {target->Position(), ownScale, Vec3::zero}, flight);
        };
        const auto arrive = [made, onArrival = onArrival] {
            if (made && made->ActiveInHierarchy())
                landed.Raise();
            if (made)
                made->Destroy();
            if (onArrival)
                onArrival();
        };
        TweenTo(made, PoseOnRing(*this, i, ownScale), burst);
        // The delays add up, which keeps the icons in order: the third leaves 0.5 to 0.8 seconds
        // after the start.
        stagger += Random::looks.Float(0, longestStagger);
        // Only the flight's move is waited for, so a longer scale or rotation would be cut off.
        // Likewise a burst longer than the pause would overlap the flight.
        Tween::Sequence().Wait(pauseOnRing + stagger).Call(fly).Wait(flight.move.seconds).Call(arrive).Run();
    }
}

void Pulse(const Ref<SceneObject>& object) {
    constexpr float swollen = 1.2f;
    constexpr float secondsEachWay = 0.125f;
    // An earlier pulse would otherwise pull at the same scale.
    Tween::CancelAll(object);
    Tween::Sequence()
        .Then(Tween::Scale(object, Vec3::one * swollen, secondsEachWay, Ease::OutSine))
        .Then(Tween::Scale(object, Vec3::one, secondsEachWay, Ease::InSine))
        .Run();
}

/*
 * Bends a computer driver's aim away from karts and marked obstacles. The aim is first pushed off
 * karts that are about to be met, then the way to it is tested for markers. A moving obstacle is
 * judged anew in each call, while a static one is remembered with a lane beside it, which later
 * calls hold until the obstacle is passed or switched off.
 */
#include "race/ai/AIAvoidance.h"

#include "core/MathHelper.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/KartPhysicsController.h"
#include "race/ai/AIObstacle.h"

namespace {

constexpr float kartRange = 20;
/// Two karts whose squared distance will be less than this touch.
constexpr float squaredTouchDistance = 6;
/// Metres kept clear of a moving and of a static obstacle.
constexpr float passingRoom = 3;
constexpr float dodgingRoom = 5;

/// When a kart of this speed could reach one that is `toOther` away; nothing if that is not soon.
std::optional<float> TimeToMeet(Vec3 toOther, Vec3 otherVelocity, float squaredSpeed) {
    float first = 0, second = 0;
    // The other kart will be at toOther + v * t, and this one can be anywhere at distance s * t;
    // setting the lengths equal gives the quadratic. For a kart 4 ahead that drives off at 10,
    // with 20 of one's own, 300t² - 80t - 16 = 0 has the roots 0.4 and -0.13, and 0.4 is returned.
    if (!MathHelper::QuadraticFormula(squaredSpeed - SquaredLength(otherVelocity), -2 * Dot(otherVelocity, toOther),
                                      -SquaredLength(toOther), first, second))
        return {};
    // Equal speeds leave no number.
    if (!std::isfinite(first) || !std::isfinite(second))
        return {};
    const auto [earlier, later] = std::minmax(first, second);
    if (later < 0 || later >= 2)
        return {};
    return earlier < 0 && later < 0.5f ? later : earlier;
}

/// Higher for a way that is straighter, shorter and nearer to where the kart is going anyway.
float ScoreOf(Vec3 passingPoint, const AIView& view) {
    const Vec3 there = passingPoint - view.position;
    const Vec3 onwards = view.farPoint - passingPoint;
    // With both legs 10 long and dead ahead this is 180 - 0 - 0.15 * 200 + 250 = 400.
    return 180 - Angle(there, onwards) - 0.15f * (SquaredLength(there) + SquaredLength(onwards)) +
           250 * Dot(Normalise(view.velocity), Normalise(there));
}

} // namespace

Vec3 AIAvoidance::CheckObstacles(const AIView& view, Vec3 aim) {
    aim = AvoidKarts(view, aim);
    return currentObstacle && currentObstacle->isStatic ? KeepDodgeLane(view, aim) : PassObstacle(view, aim);
}

Vec3 AIAvoidance::AvoidKarts(const AIView& view, Vec3 aim) {
    // Comes first, since the loop dereferences each kart.
    std::erase_if(otherKarts, [](const Ref<KartPhysicsController>& kart) { return !kart; });
    for (const Ref<KartPhysicsController>& other : otherKarts) {
        const Vec3 place = other->transform->Position();
        const Vec3 toOther = place - view.position;
        if (SquaredLength(toOther) > Square(kartRange) || !view.IsAhead(place))
            continue;
        const std::optional<float> time = TimeToMeet(toOther, other->GetVelocity(), SquaredLength(view.velocity));
        if (!time)
            continue;
        const Vec3 gapThen = toOther + (other->GetVelocity() - view.velocity) * *time;
        // The push goes against the gap expected then and weakens with the present distance: 20 at
        // 10 away, 10 at the full range. Pushes from several karts add up.
        if (SquaredLength(gapThen) <= squaredTouchDistance)
            aim -= Normalise(gapThen) * Lerp(30, 10, Length(toOther) / kartRange);
    }
    return aim;
}

Vec3 AIAvoidance::KeepDodgeLane(const AIView& view, Vec3 aim) {
    if (currentObstacle->object->ActiveInHierarchy() && view.IsAhead(currentObstacle->Position()))
        return Lerp(Beside(view.here, obstacleDodgeOffset), Beside(view.ahead, obstacleDodgeOffset), view.speedMult);
    currentObstacle = nullptr;
    return aim;
}

Vec3 AIAvoidance::PassObstacle(const AIView& view, Vec3 aim) {
    const std::optional<Hit> hit = Physics::Segment(view.position, aim, view.markers, Triggers::Include);
    currentObstacle = hit ? hit->collider->Get<AIObstacle>() : nullptr;
    // Attractors carry the same marker but are there to be driven at, so they must not count as
    // dodging.
    if (!currentObstacle || currentObstacle->isAttractor) {
        currentObstacle = nullptr;
        return aim;
    }

    const AIObstacle& obstacle = *currentObstacle;
    const Vec3 leftwards = Cross(Normalise(obstacle.Position() - view.position), Vec3::up);
    const Vec3 left = obstacle.Position() + leftwards * (obstacle.Radius() + passingRoom);
    const Vec3 right = obstacle.Position() - leftwards * (obstacle.Radius() + passingRoom);
    const bool passesLeft = ScoreOf(left, view) > ScoreOf(right, view);
    if (!obstacle.isStatic)
        return passesLeft ? left : right;
    // Left is negative: an obstacle at offset 1 with radius 2, passed on the left, gives 1 - 7 =
    // -6. This call leaves the aim alone; KeepDodgeLane uses the offset from the next one on.
    obstacleDodgeOffset = obstacle.Offset() + (passesLeft ? -1.0f : 1.0f) * (obstacle.Radius() + dodgingRoom);
    return aim;
}

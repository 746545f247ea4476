/*
 * Keeps a short trail of past positions for each kart and measures how long the player's kart
 * drives in the trail of another. Every fixed step first records the own position; only a tracking
 * kart then tests the trails of the others through GetTrailDistanceToPointSqr. Time in a
 * slipstream adds up in slipStreamTime and is reported by event, and outside it RunDown lets the
 * time drain until the end is reported once.
 */
#include "kart/physics/KartSlipstreamController.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"

#include <algorithm>
#include <limits>

namespace {

// Ten points saved 0.1 seconds apart make up a trail of about one second.
constexpr std::size_t points = 10;
constexpr float pointSaveInterval = 0.1f;
constexpr float maximumKartToKartAngle = 60;
constexpr float maxKartDistance = 15;
constexpr float effectDecreaseRate = 1.8f;
constexpr float far = std::numeric_limits<float>::max();

// Measures to the endless line through a and b, not just to the stretch between them. For a =
// (0,0,0), b = (2,0,0) and the point (1,0,3) the cross product has squared length 36, and 36 / 4
// gives 9. If a and b coincide there is no line, and `far` keeps the result out of any reach.
float SquaredDistanceToLine(Vec3 point, Vec3 a, Vec3 b) {
    const float squaredLength = SquaredLength(b - a);
    return squaredLength > 0 ? SquaredLength(Cross(point - a, b - a)) / squaredLength : far;
}

} // namespace

Event<float, Ref<MultiplayerCar>> KartSlipstreamController::OnPlayerSlipStream;
Event<float, Ref<MultiplayerCar>> KartSlipstreamController::OnPlayerSlipStreamEnded;

void KartSlipstreamController::Describe(Description<KartSlipstreamController>& d) {
    d.Field("relativeMaxDistance", &KartSlipstreamController::relativeMaxDistance);
}

void KartSlipstreamController::OnStart() {
    physicsController = Get<KartPhysicsController>();
    // One more than is kept, because RecordTrail appends the new point before it erases the
    // oldest.
    pathPoints.reserve(points + 1);
    pathPoints.assign(3, transform->Position());

    const Player* player = physicsController->physicsSettings->GetPlayer();
    if (player && player->IsGhost)
        Destroy();
    // Decided once at the start; effects of parts that change later are not noticed here.
    doTracking = player && player->IsMe && PartHelper::Effects().SlipStreamBoostValues;
}

void KartSlipstreamController::OnFixedStep() {
    const float dt = Time::FixedStep();
    RecordTrail(dt);
    if (!doTracking)
        return;
    if (IsInSlipstream()) {
        // After a run-down the time is -100; the lower bound lets a new slipstream start from 0
        // instead of climbing back up.
        slipStreamTime = std::max(slipStreamTime + dt, 0.0f);
        OnPlayerSlipStream.Raise(slipStreamTime, physicsController->multiplayerCar);
    } else if (slipStreamTime > 0) {
        RunDown(dt);
    }
}

void KartSlipstreamController::RecordTrail(float dt) {
    pointSaveTimer += dt;
    if (pointSaveTimer < pointSaveInterval)
        return;
    pointSaveTimer = 0;
    pathPoints.push_back(transform->Position());
    if (pathPoints.size() > points)
        pathPoints.erase(pathPoints.begin());
}

// The other kart must be within 15 units and at most 60 degrees off the direction of travel before
// its trail is walked, which spares that work for distant karts and those behind.
bool KartSlipstreamController::IsInSlipstream() const {
    const Vec3 position = transform->Position();
    return std::ranges::any_of(OtherControllers, [&](const Ref<RegisteredController>& controller) {
        const Vec3 toOther = controller->transform->Position() - position;
        if (SquaredLength(toOther) > maxKartDistance * maxKartDistance ||
            Angle(toOther, physicsController->velocity) > maximumKartToKartAngle)
            return false;
        const Ref<KartSlipstreamController> other = controller.As<KartSlipstreamController>();
        if (!other)
            return false;
        float place = 0;
        const float squaredDistance = other->GetTrailDistanceToPointSqr(position, place);
        const float reach = relativeMaxDistance.At(place);
        return squaredDistance < reach * reach;
    });
}

void KartSlipstreamController::RunDown(float dt) {
    // The cap makes a long slipstream fade as fast as a short one: 5 seconds drop to 1 in the
    // first step, and the rest is gone in a little over half a second.
    slipStreamTime = std::min(slipStreamTime - effectDecreaseRate * dt, 1.0f);
    if (slipStreamTime < 0) {
        OnPlayerSlipStreamEnded.Raise(slipStreamTime, physicsController->multiplayerCar);
        // Any negative value keeps OnFixedStep from calling RunDown again, so the end is raised
        // once.
        slipStreamTime = -100;
    }
}

float KartSlipstreamController::GetTrailDistanceToPointSqr(Vec3 point, float& t) const {
    t = 0;
    if (pathPoints.empty())
        return far;
    const Vec3 kart = transform->Position();
    float nearest = far;
    // The trail is walked from its old end until it begins to lead away from the point.
    for (std::size_t index = 0; index + 1 < pathPoints.size(); ++index) {
        const Vec3 from = pathPoints[index];
        // The last stretch runs to where the kart is now, since the newest saved point can be up
        // to 0.1 seconds old.
        const Vec3 to = index + 2 < pathPoints.size() ? pathPoints[index + 1] : kart;
        const float nearness = SquaredLength(from - point) + SquaredLength(to - point);
        if (nearness > nearest) {
            // Index 4 gives 0.4, the place at which relativeMaxDistance is then read.
            t = static_cast<float>(index) / points;
            return SquaredDistanceToLine(point, from, to);
        }
        nearest = nearness;
    }
    return SquaredDistanceToLine(point, pathPoints.back(), kart);
}

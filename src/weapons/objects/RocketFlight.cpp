/*
 * Integrates a rocket's motion in two ways. FollowTrackSpline pushes an aim point forward along a
 * spline, accelerates towards it and damps the result, while Home works out a speed from the
 * distance and the time left. Both use the same velocity, so homing turns out of the heading that
 * the track left. previousValue is a fraction of whichever spline is followed and has to be
 * converted when a shortcut ends.
 */
#include "weapons/objects/RocketFlight.h"

#include "engine/describe/Description.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"

namespace {

constexpr float firstLookAhead = 20;
constexpr float lookAhead = 15;
/// Kept of the velocity at each step.
constexpr Vec3 damping{0.93f, 0.9f, 0.93f};
constexpr float sidewaysPull = 30;
constexpr float homingTurnSpeed = 5;

} // namespace

void RocketFlight::Tuning::Describe(Description<Tuning>& d) {
    d.Field("speed", &Tuning::speed);
    d.Field("acceleration", &Tuning::acceleration);
    d.Field("yOffset", &Tuning::yOffset);
    d.Field("maxDistance", &Tuning::maxDistance);
}

RocketFlight::RocketFlight(const Tuning& tuning, Ref<Transform> rocket, Ref<ShortcutDef> shortcut)
    : tuning(tuning), rocket(std::move(rocket)), shortcut(std::move(shortcut)) {
    // The parameter of the same name has been moved from by now, so the member is named
    // explicitly.
    velocity = this->rocket->Forward() * tuning.speed * 0.8f;
    if (SceneReferences::Instance())
        track = SceneReferences::Instance()->defaultSplineSampler;
    if (track)
        AimAhead(firstLookAhead, 0, 1);
}

const SplineSampler& RocketFlight::Followed() const {
    return shortcut ? *shortcut->sampler : *track;
}

float RocketFlight::TrackDistanceTo(float lapFraction) const {
    if (!track)
        return infinity;
    const float own = shortcut ? shortcut->GetSplineProgress(previousValue) : previousValue;
    // Wraps the difference into half a lap either way. From 0.95 to 0.05 it is -0.9, which becomes
    // Repeat(-0.4, 1) - 0.5 = 0.1, or 100 metres on a track of 1000.
    return std::abs(Repeat(lapFraction - own + 0.5f, 1) - 0.5f) * track->SplineLength();
}

// The aim never moves back.
void RocketFlight::AimAhead(float metres, float from, float to) {
    const MySplineResult ahead = Followed().Project(rocket->Position() + rocket->Forward() * metres, from, to);
    if (ahead.GetPercent() <= previousValue)
        return;
    previousValue = ahead.GetPercent();
    // The projected point already lies ahead, and the aim goes as far again along the tangent, so
    // on a straight it leads by about twice the distance.
    aimPositionSpline = ahead.GetPosition() + ahead.GetDirection() * metres + Vec3::up * tuning.yOffset;
}

void RocketFlight::AdvanceAim() {
    // On a spline of 1000 metres with a maxDistance of 20, the end counts as reached beyond 0.98.
    const bool isAtEnd = previousValue + tuning.maxDistance / Followed().SplineLength() > 1;
    // A shortcut hands over to the main track at its endPercent; the main track starts again at 0.
    // The exchange empties the member, so Followed() below already gives the main track and its
    // length.
    if (isAtEnd)
        previousValue = shortcut ? std::exchange(shortcut, {})->endPercent : 0;
    AimAhead(lookAhead, previousValue, std::min(previousValue + tuning.maxDistance / Followed().SplineLength(), 1.0f));
}

Vec3 RocketFlight::Steering() const {
    const Vec3 toAim = aimPositionSpline - rocket->Position();
    const Vec3 right = rocket->Right();
    // Thrust grows from a quarter to full in 1.875 seconds.
    const float ramp = Clamp01(accelerationTimer / 2.5f + 0.25f);
    // Always upwards: it climbs fast, which keeps it out of the road on a rise, and comes down in a long glide.
    const float lift = std::abs(toAim.y) * (10 + 4 * Sign(toAim.y));
    // The pull to the aim has a fixed strength, while the sideways one grows by 30 for each metre
    // off line. Lift is outside the ramp: 2 metres below the aim it is 2 * 14 = 28, and 2 above it
    // is 2 * 6 = 12.
    return (Normalise(toAim) * tuning.acceleration + right * Dot(right, toAim) * sidewaysPull) * ramp + Vec3::up * lift;
}

void RocketFlight::FollowTrackSpline(float deltaTime) {
    if (!track)
        return;
    AdvanceAim();
    accelerationTimer += deltaTime;
    velocity += Steering() * deltaTime;
    rocket->SetPose(rocket->Position() + velocity * deltaTime, LookRotation(velocity));
    // Damping is applied once a step and isn't scaled by time, so a different step length changes
    // the settled speed. With steps of 0.02 and an acceleration of 100 it is 100 * 0.02 / 0.07,
    // about 29.
    velocity = Scale(velocity, damping);
}

void RocketFlight::Home(const Chase& chase, float deltaTime) {
    const Vec3 toAim = chase.aim - rocket->Position();
    const float distance = Length(toAim);
    // Fixed at the first homing step, and at least 1 because HomingVelocity divides by it.
    if (!lockDist)
        lockDist = std::max(distance, 1.0f);
    if (distance < 2 && chase.secondsLeft > 0.3f)
        waitDist = distance;

    // At 1.5 metres with half a second left it waits; at zero it flies again. waitDist stays set,
    // which makes HomingVelocity go straight for the aim.
    const bool waits = waitDist && chase.secondsLeft > 0;
    if (!waits)
        velocity = HomingVelocity(chase, deltaTime);
    const Vec3 position = waits ? chase.aim - Normalise(toAim) * *waitDist : rocket->Position() + velocity * deltaTime;
    const Quat heading = LookRotation(waits ? toAim : velocity);
    rocket->SetPose(position, Slerp(rocket->Rotation(), heading, homingTurnSpeed * deltaTime));
}

Vec3 RocketFlight::HomingVelocity(const Chase& chase, float deltaTime) {
    const Vec3 toAim = chase.aim - rocket->Position();
    const float distance = Length(toAim);
    // The kart's own speed plus what closes the gap in time: at 12 metres, with 0.5 seconds left
    // and a kart doing 20, it is 20 + 12 / 0.6 = 40. The floor of 0.1 keeps a late rocket from
    // dividing by zero or flying backwards.
    const float wantedSpeed = chase.targetSpeed + distance / std::max(0.1f, chase.secondsLeft + 0.1f);
    const Vec3 wanted = Normalise(toAim) * wantedSpeed;
    if (waitDist)
        return wanted;

    // Steering fades in over the first half second after the lock.
    const float grip = Clamp01(2 * chase.secondsLocked);
    // It turns hardest while far away: at full grip and a step of 0.02, 0.54 of the way at the
    // lock distance, falling towards 0.14 near the kart.
    const float turn = grip * (distance / *lockDist * 20 + 7) * deltaTime;
    const Vec3 direction = Normalise(lerpFinished ? wanted : Slerp(velocity, wanted, turn));
    // Once the heading has come this close, the flag stays set and the direction follows the kart
    // exactly.
    lerpFinished |= Angle(direction, wanted) < 10;
    return direction * Lerp(Length(velocity), wantedSpeed, 10 * deltaTime * grip);
}

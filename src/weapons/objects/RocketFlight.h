#pragma once

#include "engine/scene/Transform.h"

#include <optional>

class LapCheck;
class ShortcutDef;
class SplineSampler;

/// Moves a rocket: first along the middle of the track, then towards a kart, so that it arrives at a given time.
class RocketFlight {
public:
    struct Tuning {
        static void Describe(Description<Tuning>& d);

        /// It leaves with four fifths of this.
        float speed = 100;
        /// Against the damping: a rocket settles at about 0.29 metres a second for each unit.
        float acceleration = 100;
        /// Above the track.
        float yOffset = 1;
        /// How far its place on the track can advance in a step.
        float maxDistance = 20;
    };

    struct Chase {
        Vec3 aim;
        float targetSpeed = 0;
        float secondsLocked = 0;
        /// Negative when it is late.
        float secondsLeft = 0;
    };

    /// With a `shortcut`, it flies along that first.
    RocketFlight(const Tuning& tuning, Ref<Transform> rocket, Ref<ShortcutDef> shortcut);

    /// In a scene without a track it stays where it is.
    void FollowTrackSpline(float deltaTime);
    void Home(const Chase& chase, float deltaTime);
    /// Metres along the track to this fraction of the lap, the shorter way round.
    float TrackDistanceTo(float lapFraction) const;

private:
    const SplineSampler& Followed() const;
    void AimAhead(float metres, float from, float to);
    void AdvanceAim();
    Vec3 Steering() const;
    Vec3 HomingVelocity(const Chase& chase, float deltaTime);

    Tuning tuning;
    Ref<Transform> rocket;
    Vec3 velocity;

    Ref<SplineSampler> track;
    Ref<ShortcutDef> shortcut;
    /// Its fraction of the spline that it follows.
    float previousValue = -1;
    Vec3 aimPositionSpline;
    float accelerationTimer = 0;

    std::optional<float> lockDist;
    /// Set once it has come too early: it then hangs this far behind the kart until its time.
    std::optional<float> waitDist;
    bool lerpFinished = false;
};

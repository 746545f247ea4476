/*
 * Holds the probes of the raycast test: one that marks its hit with a sphere, one that only costs
 * time, and the follower that carries the first along a spline. `useOptimized` switches both kinds
 * of probe at once. Positions on the spline are fractions of a lap, so speeds are divided by the
 * spline's length.
 */
#include "kart/track/tools/Raycasters.h"

#include "engine/describe/Description.h"
#include "engine/physics/Physics.h"
#include "engine/render/Debug.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"

using OptimizedRaycast::Raycast;

void Raycaster::Describe(Description<Raycaster>& d) {
    d.Field("rayDir", &Raycaster::rayDir);
    d.Field("rayLength", &Raycaster::rayLength);
    d.Field("sphere", &Raycaster::sphere, Mark::Required);
}

void Raycaster::OnFixedStep() {
    constexpr int framesForFullQuery = 3;
    const Vec3 start = transform->Position();
    if (!useOptimized) {
        // Clears the hit of the other raycast, or `OnDrawDebug` would go on drawing its triangle.
        oHit = {};
        if (const std::optional<Hit> hit = Physics::Ray(start, rayDir, rayLength))
            Mark(hit->point, hit->normal);
        return;
    }
    // Frames 0, 3, 6 and so on make the full query, those between the quick one. Both are handed
    // the same `oHit`, which therefore has to outlive the step.
    const auto query = Time::Frame() % framesForFullQuery == 0 ? Raycast::DoRaycast : Raycast::DoQuickRaycast;
    if (query(start, start + rayDir * rayLength, oHit))
        Mark(oHit.point, oHit.normal);
}

void Raycaster::OnDrawDebug() {
    constexpr Color cyan{0, 1, 1}, red{1, 0, 0};
    Debug::Line(transform->Position(), transform->Position() + rayDir * rayLength, cyan);
    if (oHit.triangle)
        oHit.triangle->DrawTriangle(red);
}

void Raycaster::Mark(Vec3 point, Vec3 normal) const {
    // Lifts the sphere off the surface: a hit on flat ground at height 2 puts it at 2.25. Without
    // a hit it stays where it was.
    sphere->SetPosition(point + normal * 0.25f);
}

void RaycasterNoVisual::ManualUpdate() {
    constexpr float speed = 50, rayLength = 10;
    // On a spline 1000 long, speed 50 adds 0.05 a second, a lap in 20 seconds.
    t += Time::Delta() * speed / spline->SplineLength();
    if (t >= 1) {
        t = 0;
        // Is never cleared again; `RaycastTest::CanSpawn` reads it to stop adding probes.
        looped = true;
    }
    const Vec3 start = spline->Evaluate(t).GetPosition() + offset;
    if (Raycaster::useOptimized)
        Raycast::DoRaycast(start, start + Vec3::down * rayLength, oHit);
    else
        Physics::Ray(start, Vec3::down, rayLength);
}

void TestSplineFollower::Describe(Description<TestSplineFollower>& d) {
    d.Field("sampler", &TestSplineFollower::sampler);
    d.Field("startPercent", &TestSplineFollower::startPercent);
    d.Field("speed", &TestSplineFollower::speed);
}

void TestSplineFollower::OnFixedStep() {
    transform->SetPosition(sampler->Evaluate(t).GetPosition());
    t += Time::Delta() * speed / sampler->SplineLength();
    // Keeps what goes beyond the lap, so 1.02 becomes 0.02 and the pace stays even across the
    // start.
    if (t >= 1)
        t -= 1;
}

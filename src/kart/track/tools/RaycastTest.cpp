/*
 * Loads a track with rays and shows the frame rate beside two buttons, one that adds probes and
 * one that switches the kind of raycast. The unseen probes live in a vector and move only when the
 * fixed step updates them. `Spawn` instead copies a scene template, whose components then move and
 * cast by themselves. Both ways add to the same counter.
 */
#include "kart/track/tools/RaycastTest.h"

#include "engine/describe/Description.h"
#include "engine/render/Debug.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"

namespace {

constexpr int probesInRow = 10;

// Columns 0 to 9 give -10, -8 and so on up to 8.
float ColumnOffset(int column) {
    return static_cast<float>(2 * column - probesInRow);
}

} // namespace

void RaycastTest::Describe(Description<RaycastTest>& d) {
    d.Field("splineUser", &RaycastTest::splineUser);
    d.Field("raycaster", &RaycastTest::raycaster);
}

void RaycastTest::OnStart() {
    Debug::shown = true;
}

void RaycastTest::OnFixedStep() {
    for (RaycasterNoVisual& probe : raycasters)
        probe.ManualUpdate();
}

void RaycastTest::OnDrawDebug() {
    constexpr Color red{1, 0, 0};
    Debug::Label({20, 190}, fmt::format("Raycast count: {}", counter), red);
    // The lower bound avoids a division by zero and caps the reading at about 1000.
    Debug::Label({20, 150}, fmt::format("FPS: {:02}", FloorToInt(1 / std::max(Time::RealDelta(), 0.001f))), red);
    if (Debug::Button({20, 80, 300, 50}, "Spawn new raycaster", CanSpawn() ? Color::white : red))
        SpawnRaycasters();
    // The label names the raycast that a press switches to, not the current one.
    if (Debug::Button({20, 20, 300, 50}, Raycaster::useOptimized ? "Engine raycast" : "Optimized raycast"))
        Raycaster::useOptimized = !Raycaster::useOptimized;
}

bool RaycastTest::CanSpawn() const {
    // A batch starts at 0 to 0.099 of the lap, so the last one's rearmost probe must have passed
    // 0.1. Once the very first probe has completed a lap, the track counts as full for good.
    return raycasters.empty() || (!raycasters.front().looped && raycasters.back().t > 0.1f);
}

void RaycastTest::SpawnRaycasters() {
    constexpr int rows = 100;
    if (!CanSpawn())
        return;
    // Counts down so that the leader of the batch comes first and its rearmost probe last, as
    // `CanSpawn` expects of `front` and `back`.
    for (int row = rows - 1; row >= 0; --row)
        for (int column = 0; column < probesInRow; ++column)
            raycasters.emplace_back(splineUser, Vec3{ColumnOffset(column), 0, ColumnOffset(column)},
                                    static_cast<float>(row) * 0.001f);
    counter += rows * probesInRow;
}

Routine RaycastTest::Spawn() {
    constexpr int batches = 50;
    for (int batch = 0; batch < batches; ++batch) {
        for (int column = 0; column < probesInRow; ++column) {
            const Ref<SceneObject> follower = SceneObject::Create(raycaster);
            follower->Get<TestSplineFollower>()->sampler = splineUser;
            Transform& probe = *follower->InChildren<Raycaster>()->transform;
            // The offset goes on the child, because the follower overwrites its own position in
            // every step.
            probe.SetLocalPosition(probe.LocalPosition() + Vec3::right * ColumnOffset(column));
        }
        counter += probesInRow;
        co_await Seconds(0.1f);
    }
}

/*
 * Redraws a jagged line from its own object to the target each frame, and an empty one without a
 * target.
 */
#include "presentation/effects/LightningBolt.h"

#include "engine/base/Random.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/SceneObject.h"

void LightningBolt::OnCreate() {
    line = Get<LineRenderer>();
}

void LightningBolt::OnLateFrame() {
    constexpr int pieces = 10;
    line->points.clear();
    if (!target)
        return;
    for (int i = 0; i <= pieces; ++i) {
        const float along = static_cast<float>(i) / pieces;
        // The sine is 0 at both ends, which stay put, and lets the middle stray by up to 0.6.
        const Vec3 jitter = Random::looks.InSphere() * (0.6f * std::sin(along * pi));
        line->points.push_back(Lerp(transform->Position(), target->ToWorld(end), along) + jitter);
    }
}

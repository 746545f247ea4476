#pragma once

#include "engine/base/Ref.h"
#include "kart/track/MySplineResult.h"

#include <array>
#include <vector>

class ShortcutDef;
class SplineSampler;

/// The spline that a computer driver follows: the track's main one, or a shortcut that it has decided to take.
class AIRoute {
public:
    struct Kart {
        Vec3 position;
        MySplineResult onMainSpline;
        bool hasBoost = false;
        bool takingDamage = false;
    };

    /// Turns into a shortcut or leaves it, and gives the kart's place on the spline that it follows now.
    MySplineResult CheckShortcuts(const Kart& kart);
    void SetUseShortcut(bool use);

    bool OnShortcut() const { return onShortcut; }
    const Ref<ShortcutDef>& Shortcut() const { return currentShortcut; }
    /// Empty in a scene without a main spline.
    const Ref<SplineSampler>& Spline() const { return splineSampler; }
    /// As a fraction of the lap; negative once it is past.
    float DistToClosestShortcut() const { return distToClosestShortcut; }

    std::vector<Ref<ShortcutDef>> shortcuts;
    float shortcutDifficulty = 0;
    float shortcutStartWindow = 10;

private:
    MySplineResult FollowShortcut(const Kart& kart);
    void LookForShortcut(const Kart& kart);
    bool IsStalled(float percent);

    Ref<SplineSampler> splineSampler;
    Ref<ShortcutDef> currentShortcut;
    bool onShortcut = false;
    float shortcutChance = 0;
    float shortcutChanceRecalculate = 0;
    float distToClosestShortcut = 0;
    /// Its places in the last steps on the shortcut, as a ring.
    std::array<float, 30> recentPercents{};
    std::size_t shortcutFrames = 0;
};

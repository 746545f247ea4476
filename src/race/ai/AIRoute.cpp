/*
 * Decides in each step whether a kart follows the main spline or a shortcut, and projects it onto
 * the one in use. SetUseShortcut has to run once before CheckShortcuts, since it supplies the
 * spline whose length the search divides by. While on a shortcut, only its far end or a lack of
 * progress leads back to the main road.
 */
#include "race/ai/AIRoute.h"

#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"

namespace {

/// From here on a shortcut is back on the main road.
constexpr float exitPercent = 0.85f;
/// Metres that a kart must gain while the ring of its places fills once.
constexpr float leastProgress = 0.5f;

} // namespace

MySplineResult AIRoute::CheckShortcuts(const Kart& kart) {
    shortcutChanceRecalculate -= Time::Delta();
    if (shortcutChanceRecalculate <= 0) {
        // The roll is kept for several seconds, so that a driver doesn't get a new chance in each
        // step of the approach.
        shortcutChanceRecalculate = Random::rules.Float(5, 12.5f);
        shortcutChance = Random::rules.Float();
    }
    if (!onShortcut)
        LookForShortcut(kart);
    // Also in the step that turns into it: a fraction of the lap means nothing on the shortcut's spline.
    return onShortcut ? FollowShortcut(kart) : kart.onMainSpline;
}

void AIRoute::SetUseShortcut(bool use) {
    onShortcut = use && currentShortcut;
    // Starting the count anew keeps places from an earlier shortcut out of the stall check.
    shortcutFrames = 0;
    if (onShortcut)
        splineSampler = currentShortcut->sampler;
    else if (SceneReferences::Instance())
        splineSampler = SceneReferences::Instance()->defaultSplineSampler;
}

MySplineResult AIRoute::FollowShortcut(const Kart& kart) {
    const MySplineResult here = splineSampler->Project(kart.position);
    const bool isStalled = !kart.takingDamage && IsStalled(here.GetPercent());
    if (here.GetPercent() <= exitPercent && !isStalled)
        return here;
    SetUseShortcut(false);
    return kart.onMainSpline;
}

// After the write, the next slot holds the oldest of the 30 places. Until the ring is full nothing
// counts as stalled. On a spline of 100 metres the kart must gain 0.005 between the oldest place
// and the newest.
bool AIRoute::IsStalled(float percent) {
    const std::size_t size = recentPercents.size();
    recentPercents[shortcutFrames++ % size] = percent;
    const float oldest = recentPercents[shortcutFrames % size];
    return shortcutFrames >= size && percent - oldest < leastProgress / splineSampler->SplineLength();
}

void AIRoute::LookForShortcut(const Kart& kart) {
    const float window = shortcutStartWindow / splineSampler->SplineLength();
    for (const Ref<ShortcutDef>& shortcut : shortcuts) {
        distToClosestShortcut = shortcut->startPercent - kart.onMainSpline.GetPercent();
        // This ends the whole search, so the list has to be in order of startPercent. Shortcuts
        // already passed give a negative distance and are skipped.
        if (distToClosestShortcut > 2 * window)
            return;
        const bool isAtEntry = distToClosestShortcut >= 0 && distToClosestShortcut <= window;
        const bool isWanted =
            shortcut->isAlternativeRoute ? shortcutChance < 0.5f : shortcutChance <= shortcutDifficulty;
        if (isAtEntry && isWanted && (kart.hasBoost || !shortcut->requiresBoost)) {
            currentShortcut = shortcut;
            SetUseShortcut(true);
            return;
        }
    }
}

#pragma once

#include "engine/scene/Component.h"

class SplineSampler;

/// A second way between two places of the main spline. Laps are measured along it, and computer drivers may take it.
class ShortcutDef : public Component {
public:
    static void Describe(Description<ShortcutDef>& d);

    /// The fraction of the lap that a fraction of the shortcut stands for.
    float GetSplineProgress(float shortcutProgress) const;
    /// Whether it runs beside this fraction of the lap, which may be a little below 0.
    bool Covers(float lapFraction) const;

    Ref<SceneObject> shortcutSpline;
    Ref<SplineSampler> sampler;
    /// Only worth taking with a boost in hand.
    bool requiresBoost = false;
    /// No shorter, so good and bad drivers take it equally often.
    bool isAlternativeRoute = false;
    /// Narrow: drivers hold to its line harder.
    bool tightShortcut = false;
    /// How far drivers look ahead on it, at a standstill and at top speed.
    float minAimOffset = 5;
    float maxAimOffset = 15;
    /// Where it leaves and rejoins the main spline. One that starts after its end lies across the line.
    float startPercent = 0;
    float endPercent = 0;
};

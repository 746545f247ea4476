#include "race/core/ShortcutDef.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/SplineSampler.h"

void ShortcutDef::Describe(Description<ShortcutDef>& d) {
    d.Field("shortcutSpline", &ShortcutDef::shortcutSpline);
    d.Field("sampler", &ShortcutDef::sampler);
    d.Field("requiresBoost", &ShortcutDef::requiresBoost);
    d.Field("isAlternativeRoute", &ShortcutDef::isAlternativeRoute);
    d.Field("tightShortcut", &ShortcutDef::tightShortcut);
    d.Field("minAimOffset", &ShortcutDef::minAimOffset);
    d.Field("maxAimOffset", &ShortcutDef::maxAimOffset);
    d.Field("startPercent", &ShortcutDef::startPercent);
    d.Field("endPercent", &ShortcutDef::endPercent);
}

float ShortcutDef::GetSplineProgress(float shortcutProgress) const {
    if (startPercent < endPercent)
        return Lerp(startPercent, endPercent, shortcutProgress);
    const float progress = Lerp(startPercent, endPercent + 1, shortcutProgress);
    return progress >= 1 ? progress - 1 : progress;
}

bool ShortcutDef::Covers(float lapFraction) const {
    if (startPercent <= endPercent)
        return startPercent <= lapFraction && lapFraction <= endPercent;
    const float wrapped = lapFraction < 0 ? lapFraction + 1 : lapFraction;
    return (wrapped >= startPercent && wrapped < 1) || (wrapped >= 0 && wrapped < endPercent);
}

/*
 * Runs a timer round a cycle of `delay` and then `time` seconds, and derives the item's place from
 * it anew in each frame.
 */
#include "presentation/environment/HighlightController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/interface/RectTransform.h"
#include "engine/math/Math.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void HighlightController::Describe(Description<HighlightController>& d) {
    d.Field("highLightItem", &HighlightController::highLightItem, Mark::Required);
    d.Field("time", &HighlightController::time);
    d.Field("delay", &HighlightController::delay);
}

void HighlightController::OnStart() {
    // A random start keeps several gleams from moving in step. A start beyond the cycle's end goes
    // back to 0 in the first frame.
    timer = Random::looks.Float(0, 2 * pi);
}

void HighlightController::OnFrame() {
    timer += Time::Delta();
    if (timer >= time + delay)
        timer = 0;
    // Over a sweep the sine's argument runs from 0 to 1, so `swept` goes from 0 to 0.84. That
    // takes the item from one width left of its anchor to about 1.64 widths right of it.
    const float swept = std::sin(InverseLerp(delay, delay + time, timer));
    highLightItem->SetAnchoredPosition({(swept * pi - 1) * Get<RectTransform>()->Size().x, 0});
}

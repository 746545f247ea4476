/*
 * Advances a repeating progress each frame and turns it into horizontal offsets for the bar within
 * its parent.
 */
#include "core/widgets/LoopingBar.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"

void LoopingBar::Describe(Description<LoopingBar>& d) {
    d.Field("fillWidthNormalized", &LoopingBar::fillWidthNormalized);
    d.Field("speed", &LoopingBar::speed);
}

void LoopingBar::OnFrame() {
    progress += Time::Delta() * speed;
    if (progress >= 1)
        progress = 0;

    RectTransform& bar = GetRect();
    const float parentWidth = bar.ParentRect() ? bar.ParentRect()->Size().x : 0;
    // At progress 0.5 with a fill of 0.5 the edges are 0.375 and 0.625, a quarter of the parent
    // apart. At 0 and at 1 they meet.
    const float left = Clamp01(Lerp(-fillWidthNormalized / 2, 1, progress));
    const float right = Clamp01(Lerp(0, 1 + fillWidthNormalized / 2, progress));
    bar.SetOffsets({left * parentWidth, bar.OffsetMin().y}, {-(1 - right) * parentWidth, bar.OffsetMax().y});
}

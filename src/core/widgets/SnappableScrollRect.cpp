/*
 * Scrolls a row so that it glides to a whole item. The wheel and the end of a drag only choose
 * `restingItem`; `OnLateFrame` then moves the row towards that item's stop unless it is held.
 * Stops are limited to the travel length, so several late items can share the last one.
 */
#include "core/widgets/SnappableScrollRect.h"

#include "engine/describe/Description.h"
#include "engine/interface/Ui.h"
#include "engine/time/Time.h"

#include <algorithm>
#include <cmath>

void SnappableScrollRect::Describe(Description<SnappableScrollRect>& d) {
    d.Base<ScrollView>();
    d.Field("contentCount", &SnappableScrollRect::contentCount);
    d.Field("contentWidth", &SnappableScrollRect::contentWidth);
}

SnappableScrollRect::SnappableScrollRect() {
    horizontal = true;
    vertical = false;
}

void SnappableScrollRect::ShowItem(int index) {
    // Stops depend on the sizes of content and view, so the layout must be settled first.
    Ui::LayoutNow();
    // Taking the first item at a shared stop lets a wheel turn back move at once. With ten items
    // of 100 in a view of 350, item 9 becomes 7, and one notch back goes from 650 to 600.
    restingItem = ItemNearest(StopOf(index));
    SetOffset(StopOf(restingItem));
}

void SnappableScrollRect::TurnWheel(float notches) {
    restingItem = ItemNearest(StopOf(restingItem + (notches < 0 ? 1 : -1)));
}

void SnappableScrollRect::OnLateFrame() {
    constexpr float glideRate = 12, closeEnough = 0.1f;
    const float stop = StopOf(restingItem);
    const float away = Position().x * TravelLength() - stop;
    // The gap shrinks with elapsed time, not with the number of frames: after 0.1 seconds about
    // 30% of it is left.
    if (!IsHeld() && std::abs(away) > closeEnough)
        SetOffset(stop + away * std::exp(-glideRate * Time::RealDelta()));
    ScrollView::OnLateFrame();
}

void SnappableScrollRect::OnPointerEndDrag(const Pointer& pointer) {
    constexpr float secondsOfFling = 0.2f;
    ScrollView::OnPointerEndDrag(pointer);
    // A velocity of -500 aims 100 units further along than the point of release.
    restingItem = ItemNearest(Position().x * TravelLength() - Velocity().x * secondsOfFling);
}

float SnappableScrollRect::TravelLength() const {
    return std::max(content->Size().x - View().Size().x, 0.0f);
}

float SnappableScrollRect::StopOf(int index) const {
    return Clamp(static_cast<float>(index) * contentWidth, 0.0f, TravelLength());
}

/// Of the items that share the last stop, the first.
int SnappableScrollRect::ItemNearest(float offset) const {
    int nearest = 0;
    for (int index = 1; index < contentCount; ++index)
        if (std::abs(StopOf(index) - offset) < std::abs(StopOf(nearest) - offset))
            nearest = index;
    return nearest;
}

void SnappableScrollRect::SetOffset(float offset) {
    SetPosition({InverseLerp(0.0f, TravelLength(), offset), 1});
}

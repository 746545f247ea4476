#pragma once

#include "engine/interface/controls/ScrollView.h"

/// A row of equally wide items that scrolls sideways, and comes to rest with one of them at its left edge or with the
/// last at its right.
class SnappableScrollRect : public ScrollView {
public:
    static void Describe(Description<SnappableScrollRect>& d);

    SnappableScrollRect();

    /// Goes there at once.
    void ShowItem(int index);
    /// By whole items.
    void TurnWheel(float notches) override;

    void OnLateFrame() override;
    void OnPointerEndDrag(const Pointer& pointer) override;

    int contentCount = 0;
    /// From one item to the next.
    float contentWidth = 0;

private:
    float TravelLength() const;
    /// Units from the beginning at which the row rests for this item.
    float StopOf(int index) const;
    int ItemNearest(float offset) const;
    void SetOffset(float offset);

    int restingItem = 0;
};

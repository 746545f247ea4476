/*
 * Keeps its rectangle on the screen's safe area, at once when enabled and then after each resize
 * until disabled.
 */
#include "engine/interface/layout/SafeArea.h"

#include "engine/device/Screen.h"

void SafeArea::OnEnable() {
    Screen::resized.Add(this, &SafeArea::Fit);
    Fit();
}

void SafeArea::OnDisable() {
    Screen::resized.Remove(this, &SafeArea::Fit);
}

void SafeArea::Fit() {
    const Rect area = Screen::SafeArea();
    // On a screen 1000 wide, an edge at 50 becomes an anchor of 0.05.
    const Vec2 sharePerPixel{1 / Screen::Size().x, 1 / Screen::Size().y};
    GetRect().SetAnchors(Scale(area.Min(), sharePerPixel), Scale(area.Max(), sharePerPixel));
    GetRect().SetOffsets({}, {});
}

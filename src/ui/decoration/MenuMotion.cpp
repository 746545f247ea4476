/*
 * Moves menu images by hand in each frame: one type circles around its starting place, the other
 * scrolls a pattern of two parts without end.
 */
#include "ui/decoration/MenuMotion.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"

#include <cmath>
#include <numbers>

void MenuImageMover::Describe(Description<MenuImageMover>& d) {
    d.Field("xRadius", &MenuImageMover::xRadius);
    d.Field("yRadius", &MenuImageMover::yRadius);
    d.Field("speed", &MenuImageMover::speed);
}

void MenuImageMover::OnStart() {
    originalPosition = GetRect().AnchoredPosition();
    // A random angle within a full turn keeps several movers from going in step.
    timer = Random::looks.Float(0, 2 * std::numbers::pi_v<float>);
}

void MenuImageMover::OnFrame() {
    timer += Time::Delta() * speed;
    // An ellipse around the starting place: angle 0 gives an offset of (0, yRadius), a quarter
    // turn gives (xRadius, 0).
    GetRect().SetAnchoredPosition(originalPosition + Vec2{std::sin(timer) * xRadius, std::cos(timer) * yRadius});
}

void ScrollingBG::Describe(Description<ScrollingBG>& d) {
    d.Field("speed", &ScrollingBG::speed);
    d.Field("part2", &ScrollingBG::part2, Mark::Required);
    d.Field("vignette", &ScrollingBG::vignette);
}

void ScrollingBG::OnStart() {
    if (vignette)
        vignetteOrigin = vignette->AnchoredPosition();
}

void ScrollingBG::OnLateFrame() {
    // Asked each time, since the window may change its size.
    const float width = GetRect().Size().x;
    positionX += speed * Time::Delta();
    // Made for a negative speed, which scrolls to the left. At a width of 1920 the position runs
    // from 0 to -1920 and starts over, where the second part has just taken the first one's place.
    if (positionX <= -width)
        positionX = 0;
    GetRect().SetAnchoredPosition({positionX, 0});
    part2->SetAnchoredPosition({width, 0});
    // The opposite shift cancels the scrolling for a vignette that lies under this object, so it
    // seems to stand still.
    if (vignette)
        vignette->SetAnchoredPosition({vignetteOrigin.x - positionX, vignetteOrigin.y});
}

/*
 * Slides banners in from one side and out to the other while fading them. Both ways use the
 * stripe's own action handler and clear it first, so a slide under way is dropped instead of
 * competing with the new one.
 */
#include "race/ui/Stripes.h"

#include "core/actions/ActionHandler.h"
#include "engine/interface/RectTransform.h"
#include "engine/scene/SceneObject.h"

using enum Tessaly::EasingType;

namespace {

constexpr float offScreen = 1000;

// Keeps the anchored height, so that a slide changes x alone.
Vec3 AtItsHeight(const SceneObject& stripe, float x) {
    return {x, stripe.Get<RectTransform>()->AnchoredPosition().y, 0};
}

} // namespace

void Stripes::SlideIn(const Ref<SceneObject>& stripe) {
    constexpr float seconds = 0.5f;
    Tessaly::ActionHandler& actions = *stripe->Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    stripe->SetActive(true);
    actions.MoveTo(stripe, AtItsHeight(*stripe, offScreen), AtItsHeight(*stripe, 0), seconds, SINE_IN_OUT);
    actions.FadeTo(stripe, 0, 1, seconds, SINE_IN_OUT);
}

void Stripes::SlideOut(const Ref<SceneObject>& stripe) {
    if (!stripe->ActiveInHierarchy())
        return;
    // From where it is, since a tap may send it away before it has arrived, or while it is leaving.
    constexpr float seconds = 0.25f;
    Tessaly::ActionHandler& actions = *stripe->Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.MoveTo(stripe, AtItsHeight(*stripe, -offScreen), seconds, SINE_IN);
    // The disable hangs on the fade, which lasts as long as the move, so the stripe is not
    // switched off halfway.
    actions.FadeTo(stripe, 0, seconds, SINE_IN_OUT)->Disable(stripe);
}

/*
 * Raises `clicked` when a button that is interactable gets a click, and counts the clicks being
 * answered meanwhile.
 */
#include "engine/interface/controls/Button.h"

#include "engine/describe/Description.h"

void Button::Describe(Description<Button>& d) {
    d.Base<Control>();
    d.Field("clicked", &Button::clicked);
}

void Button::OnPointerClick(const Pointer&) {
    if (!IsInteractable())
        return;
    // Also ends when a listener throws.
    const struct Work {
        // A count, since a listener may set off another click.
        Work() { ++clicksInWork; }
        ~Work() { --clicksInWork; }
    } work;
    clicked.Raise();
}

/*
 * Routes a pointer's press and click either to the plain button's handling or to the hold
 * button's, depending on whether one of two tutorials is running.
 */
#include "garage/parts/GarageAnimatedHoldButton.h"

#include "engine/describe/Description.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

// Asked anew on each event, so a tutorial that starts or ends takes effect without any state kept
// here.
bool ArePartsBeingTaught() {
    return MenuTutorialController::IsRunning("ENGINETUTORIAL") || MenuTutorialController::IsRunning("EQUIPTUTORIAL");
}

} // namespace

void GarageAnimatedHoldButton::Describe(Description<GarageAnimatedHoldButton>& d) {
    d.Base<AnimatedHoldButton>();
}

void GarageAnimatedHoldButton::OnPointerDown(const Pointer& pointer) {
    if (ArePartsBeingTaught())
        AnimatedButton::OnPointerDown(pointer);
    else
        AnimatedHoldButton::OnPointerDown(pointer);
}

void GarageAnimatedHoldButton::OnPointerClick(const Pointer& pointer) {
    if (ArePartsBeingTaught())
        AnimatedButton::OnPointerClick(pointer);
    else
        AnimatedHoldButton::OnPointerClick(pointer);
}

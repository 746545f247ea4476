/*
 * Turns its object a little further late in each frame, by `rotateSpeed` times the time passed.
 */
#include "presentation/environment/RotateController.h"

#include "engine/describe/Description.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"

void RotateController::Describe(Description<RotateController>& d) {
    d.Field("rotateSpeed", &RotateController::rotateSpeed);
    d.Field("axis", &RotateController::axis);
}

void RotateController::OnLateFrame() {
    // The step is multiplied on the right, so `axis` counts in the object's own, already turned
    // space. Normalising keeps rounding errors from building up over many frames.
    transform->SetLocalRotation(Normalise(transform->LocalRotation() * AngleAxis(rotateSpeed * Time::Delta(), axis)));
}

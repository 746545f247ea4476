/*
 * Adds up frame time and, at a full second, starts a 0.3 second turn by -90 degrees and counts
 * from zero again.
 */
#include "economy/slots/ClockUIRotate.h"

#include "core/actions/ActionHandler.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void ClockUIRotate::OnFrame() {
    constexpr Vec3 quarterTurn{0, 0, -90};
    constexpr float turningTime = 0.3f;
    timer += Time::Delta();
    if (timer < 1)
        return;
    timer = 0;
    Get<Tessaly::ActionHandler>()->RotateBy(object, quarterTurn, turningTime, Tessaly::EasingType::SINE_IN_OUT);
}

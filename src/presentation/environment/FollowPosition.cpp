/*
 * Puts its object at the target's position plus `offset` late in the frame, and turns it about y
 * by an angle that it keeps itself. Without a target it neither moves nor turns.
 */
#include "presentation/environment/FollowPosition.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"

void FollowPosition::Describe(Description<FollowPosition>& d) {
    d.Field("target", &FollowPosition::target);
    d.Field("offset", &FollowPosition::offset);
    d.Field("rotateSpeed", &FollowPosition::rotateSpeed);
}

void FollowPosition::OnLateFrame() {
    if (!target)
        return;
    transform->SetPosition(target->Position() + offset);
    // The angle is summed in a field, as angles read back from a rotation may come out as a
    // different triple. At a speed of 1 a full turn takes 360 seconds.
    eulerRotation.y += rotateSpeed * Time::Delta();
    transform->SetLocalEuler(eulerRotation);
}

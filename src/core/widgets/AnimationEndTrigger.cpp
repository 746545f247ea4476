/*
 * Makes AnimationEnd callable by name from authored data, which raises OnAnimationEnd for its
 * listeners.
 */
#include "core/widgets/AnimationEndTrigger.h"

#include "engine/describe/Description.h"

void AnimationEndTrigger::Describe(Description<AnimationEndTrigger>& d) {
    d.Field("OnAnimationEnd", &AnimationEndTrigger::OnAnimationEnd);
    d.Method("AnimationEnd", &AnimationEndTrigger::AnimationEnd);
}

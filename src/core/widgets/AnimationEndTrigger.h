#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

/// Passes the end of an authored animation on to authored listeners.
class AnimationEndTrigger : public Component {
public:
    Event<> OnAnimationEnd;

    static void Describe(Description<AnimationEndTrigger>& d);

    void AnimationEnd() { OnAnimationEnd.Raise(); }
};

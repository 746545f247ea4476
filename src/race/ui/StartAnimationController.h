#pragma once

#include "engine/scene/Component.h"

#include <vector>

class StartBoostFeedback;

/// Spins the countdown's "3", "2", "1" and "go" onto the screen, each with its beep.
class StartAnimationController : public Component {
public:
    static void Describe(Description<StartAnimationController>& d);

    /// With 0 it shows only "go", and nothing if a countdown has run.
    void PlayAnimation(float timeleft);

    /// By the seconds before the start: "go" is the first.
    std::vector<Ref<SceneObject>> images;
    Ref<StartBoostFeedback> startBoostFeedback;

private:
    void Schedule(const Ref<SceneObject>& image, float delay, bool isLast);

    bool hasPlayed = false;
};

#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

#include <string>

/// A trigger on a teaching track: it opens a tutorial, and slows the game while the player's kart drives through.
class SlowMotionArea : public Component {
public:
    static void Describe(Description<SlowMotionArea>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;
    /// For when the lesson has been learnt.
    void Disable();

    static inline bool PlayerInArea = false;

    Ref<Transform> startPoint, endPoint;
    /// By the way from `startPoint`, 0, to `endPoint`, 1. It must stay above 0, or the game never speeds up again.
    Curve timeScaleCurve;
    std::string tutorialID;

private:
    bool hasOpenedTutorial = false;
};

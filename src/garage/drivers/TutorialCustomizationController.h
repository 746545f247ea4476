#pragma once

#include "engine/scene/Component.h"

/// Puts the creator in the place of the race's display, for a player who has not won a trophy yet.
class TutorialCustomizationController : public Component {
public:
    static void Describe(Description<TutorialCustomizationController>& d);

    /// False, and nothing changes, for anybody else.
    bool TrySetCustomizationState();

    Ref<SceneObject> customizationUI, gameUI;
};

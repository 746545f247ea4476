#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "race/tutorials/Lessons.h"

class Text;

/// Points a new player to the weapon button in the very first race, until the first weapon is used. The race's display
/// tells it when.
class WeaponTutorialHelper : public Component {
public:
    static inline LessonEvent OnTutorialOpened, OnTutorialClosed;

    static void Describe(Description<WeaponTutorialHelper>& d);

    void ToggleHighlight(bool active);
    /// Says how to use the weapon, and darkens all but its button.
    void ShowVignette();
    void EndTutorial();

    /// No weapon has been picked up yet.
    bool FirstWeapon = true;
    bool FirstWeaponConsumed = false;

    Ref<SceneObject> highlighter;
    /// Its parent is the plate that fades with it, by an ActionHandler of its own.
    Ref<Text> tutorialText;
    Vec2 vignettePoint;
    Vec2 vignetteScale{1, 1};

private:
    Routine ShowHint();

    RoutineHandle hint;
};

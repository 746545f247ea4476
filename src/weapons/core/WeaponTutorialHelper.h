#pragma once

#include "engine/scene/Component.h"

class RaceVignette;

/// Points a new player to the weapon button in the very first race.
class WeaponTutorialHelper : public Component {
public:
    static void Describe(Description<WeaponTutorialHelper>& d);

    void ToggleHighlight(bool active);
    void ShowVignette();
    void EndTutorial();

    /// No weapon has been picked up yet.
    bool FirstWeapon = true;
    bool FirstWeaponConsumed = false;

    Ref<SceneObject> highlight;
    Ref<RaceVignette> vignette;
};

#pragma once

#include "engine/scene/Component.h"

/// The model of a weapon that acts at once. It pops up beside the kart for a moment, so that everybody sees what was
/// used.
class WeaponFlourish : public Component {
public:
    static void Describe(Description<WeaponFlourish>& d);

    void ShowOn(const SceneObject& kart);

    float seconds = 1;
};

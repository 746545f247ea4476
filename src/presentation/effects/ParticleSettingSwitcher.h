#pragma once

#include "engine/scene/Component.h"

/// Lets an effect's particles move along with the player's own kart, where they would fly into the camera, while other
/// karts leave theirs behind.
class ParticleSettingSwitcher : public Component {
public:
    static void Describe(Description<ParticleSettingSwitcher>& d);

    void OnStart() override;

    bool includeChildren = false;
};

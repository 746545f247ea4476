#pragma once

#include "engine/scene/SceneObject.h"

class KartPhysicsSettings;

/// A zone that changes the gravity of the karts inside it. Zones don't combine: the last one entered or left counts.
class GravityTrigger : public Component {
public:
    static void Describe(Description<GravityTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// Both act on the kart that was seen last.
    void LerpToMultiplier();
    void LerpToDefault();

    float gravityMultiplier = 1;

private:
    Ref<KartPhysicsSettings> settings;
};

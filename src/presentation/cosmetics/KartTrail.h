#pragma once

#include "engine/scene/Component.h"

/// The root of a cosmetic trail. It holds the trail back until the race starts, and lets others do the same while a
/// kart is put somewhere else.
class KartTrail : public Component {
public:
    static void Describe(Description<KartTrail>& d);

    void OnStart() override;
    void OnDestroy() override;

    void DisableTrails();
    /// Starts afresh, so that nothing joins the old place to the new.
    void EnableTrails();

    /// How much higher than in a race the garage shows it.
    float garageYOffset = 0;
};

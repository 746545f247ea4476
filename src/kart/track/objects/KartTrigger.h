#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

/// Tells the scene when a kart drives into its trigger: a crate bursts by it.
class KartTrigger : public Component {
public:
    static void Describe(Description<KartTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    Event<> OnKartEntered;
    /// Only for karts that are driven on this device, so that one client of a race acts on it.
    Event<> OnLocalKartEntered;
};

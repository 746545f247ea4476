#pragma once

#include "engine/scene/Component.h"

/// Damages the karts that enter its trigger. Each kart's own client reports the hit.
class TrackHazard : public Component {
public:
    static void Describe(Description<TrackHazard>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// What rolls into a kart, whatever it looks like.
    static constexpr std::string_view rolling = "MINECART";

    /// The weapon id under which the damage is sent.
    std::string HazardId = "NONE";
};

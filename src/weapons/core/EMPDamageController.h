#pragma once

#include "kart/physics/KartSpeedPenalty.h"

#include <vector>

class LapCheck;

/// What an EMP leaves on a kart: its top speed sinks for some seconds, the longer the better its position is.
/// DamageController adds one for each hit.
class EMPDamageController : public KartSpeedPenalty {
public:
    void StartEffect(Ref<KartPhysicsController> kart) override;
    void OnFixedStep() override;

private:
    void ReadConfiguration();
    void ShowSparks(bool shown) const;

    Ref<LapCheck> lapCheck;
    float elapsed = 0;
    /// Seconds, by race position; never empty.
    std::vector<float> durations{8, 7.5f, 7, 6.5f, 6, 5};
    /// The factor on top speed at the hit, and after the leader's duration.
    float instantMultiplier = 0.9f;
    float maxMultiplier = 0.26f;
};

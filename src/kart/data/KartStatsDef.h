#pragma once

#include "engine/assets/Asset.h"
#include "kart/data/KartUpgradeType.h"
#include "kart/physics/SurfaceDef.h"

#include <vector>

/// How one kart drives: its stats at the first and at the last level, and its grip. The race and the garage read it.
class KartStatsDef : public Asset {
public:
    struct KartStats {
        static void Describe(Description<KartStats>& d);

        /// Throws `std::out_of_range` for a number that is no stat.
        float GetStat(KartUpgradeType type) const;

        float MaxSpeed = 0;
        float Acceleration = 0;
        float TurnSpeed = 0;
        float Gravity = 1;
        float NitroStrength = 1;
    };

    static void Describe(Description<KartStatsDef>& d);

    /// `t` runs from 0, the default values, to 1, the maximum ones.
    float GetStat(KartUpgradeType type, float t) const;
    int GetStatVisualDifference(KartUpgradeType type, float startT, float endT) const;

    /// The share of a surface's effect that this kart feels. It feels those that aren't listed fully.
    float GetSurfacePenalty(SurfaceDef::SurfaceID surface) const;

    float NormalFriction = 0;
    float DriftFriction = 0;
    float AirSteerMultiplier = 0.75f;
    /// Stats files may carry it; karts don't feel it.
    float SideStepMult = 0;
    KartStats DefaultValues;
    KartStats MaxValues;
    std::vector<SurfaceMultiplier> statPenaltyMultipliers;
};

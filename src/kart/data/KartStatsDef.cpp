/*
 * Maps an upgrade type to the field that holds its stat, and blends between a kart's first-level
 * and last-level values. The outer GetStat asks both sets of KartStats for the same type and
 * interpolates between the answers. The visual difference is left to KartManager, while the
 * surface penalty is looked up here. The Describe methods tie field names to members for both
 * types.
 */
#include "kart/data/KartStatsDef.h"

#include "engine/describe/Description.h"
#include "kart/data/KartManager.h"

#include <stdexcept>

void KartStatsDef::KartStats::Describe(Description<KartStats>& d) {
    d.Field("MaxSpeed", &KartStats::MaxSpeed);
    d.Field("Acceleration", &KartStats::Acceleration);
    d.Field("TurnSpeed", &KartStats::TurnSpeed);
    d.Field("Gravity", &KartStats::Gravity);
    d.Field("NitroStrength", &KartStats::NitroStrength);
}

float KartStatsDef::KartStats::GetStat(KartUpgradeType type) const {
    switch (type) {
    case KartUpgradeType::SPEED:
        return MaxSpeed;
    case KartUpgradeType::ACCELERATION:
        return Acceleration;
    case KartUpgradeType::HANDLING:
        return TurnSpeed;
    case KartUpgradeType::NITRO:
        return NitroStrength;
    case KartUpgradeType::GRAVITY:
        return Gravity;
    }
    // The switch has a case for every enumerator, so only a number from outside the enum gets
    // here.
    throw std::out_of_range("A kart has no stat " + EnumName(type));
}

void KartStatsDef::Describe(Description<KartStatsDef>& d) {
    d.Field("NormalFriction", &KartStatsDef::NormalFriction);
    d.Field("DriftFriction", &KartStatsDef::DriftFriction);
    d.Field("AirSteerMultiplier", &KartStatsDef::AirSteerMultiplier);
    d.Field("SideStepMult", &KartStatsDef::SideStepMult);
    d.Field("DefaultValues", &KartStatsDef::DefaultValues);
    d.Field("MaxValues", &KartStatsDef::MaxValues);
    d.Field("statPenaltyMultipliers", &KartStatsDef::statPenaltyMultipliers);
}

float KartStatsDef::GetStat(KartUpgradeType type, float t) const {
    // With a default of 20 and a maximum of 30, a t of 0.5 gives 25.
    return Lerp(DefaultValues.GetStat(type), MaxValues.GetStat(type), t);
}

int KartStatsDef::GetStatVisualDifference(KartUpgradeType type, float startT, float endT) const {
    return KartManager::Instance()->GetStatVisualDifference(type, *this, startT, endT);
}

float KartStatsDef::GetSurfacePenalty(SurfaceDef::SurfaceID surface) const {
    // The first entry for a surface wins, so a later duplicate has no effect.
    for (const SurfaceMultiplier& entry : statPenaltyMultipliers)
        if (entry.SurfaceID == surface)
            return entry.StatPenaltyMultiplier;
    return 1;
}

#pragma once

#include "engine/base/Ref.h"
#include "race/ai/AIView.h"

class AIDef;
class AIObstacle;

/// A computer driver's eye for boost pads, item boxes and coins: picks one now and then, and holds on until it is past.
class AIAttraction {
public:
    /// What makes each kind worth a detour.
    struct Needs {
        float skill = 0;
        bool hasWeapon = false;
        float charge = 0;
    };

    /// Without a definition they are drawn by lot.
    void SetChances(const AIDef* aiDef);
    /// `aim`, or the way to the attractor.
    Vec3 CheckAttractors(const AIView& view, const Needs& needs, Vec3 aim);
    bool IsAttracted() const { return static_cast<bool>(closestAttractor); }
    void Drop() { closestAttractor = nullptr; }

private:
    void Choose(const AIView& view, const Needs& needs);
    Vec3 Follow(const AIView& view, Vec3 aim);

    /// Running sums, which `kindRoll` falls between.
    float boostPadChance = 0, itemBoxChance = 0, coinChance = 0;
    float kindRoll = 0, needRoll = 0, randTimer = 0;
    float timeSinceLastBoostpad = 0;
    Ref<AIObstacle> closestAttractor;
    Vec3 attractPos;
};

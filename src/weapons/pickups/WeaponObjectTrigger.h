#pragma once

#include "engine/scene/Component.h"

#include <string>

class WeaponController;

/// A zone of a lesson: a kart that enters it gets a weapon, and objects of the scene are switched.
class WeaponObjectTrigger : public Component {
public:
    enum class EquipStatus { ANY, ARMED, UNARMED };
    /// Of the first weapon that the lesson has given.
    enum class UseStatus { ANY, USED, NOT_USED };

    static void Describe(Description<WeaponObjectTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    EquipStatus equipStatus = EquipStatus::ANY;
    UseStatus useStatus = UseStatus::ANY;
    bool localPlayerOnly = false;
    /// It goes with the first kart, even one that doesn't meet the conditions.
    bool oneTime = false;
    /// May be empty.
    std::string weaponToGive;
    std::vector<Ref<SceneObject>> targetObjects;
    bool targetState = false;

private:
    bool MeetsConditions(const WeaponController& slot) const;
    void Act(WeaponController& slot) const;
};

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

class WeaponDef;

/// A kart's weapon slot. It holds a weapon and gives it up when it is used; the weapons have no effects yet.
class WeaponController : public Component {
public:
    bool HasWeapon() const;
    /// The weapon is one that makes the kart faster.
    bool HasBoost() const;

    /// Nothing empties the slot.
    void SetWeapon(Ref<WeaponDef> weapon);
    /// A stunned kart cannot.
    void TryUseWeapon();

    /// Weapon, phase, uses left.
    Event<Ref<WeaponDef>, int, int> OnWeaponChanged;
    /// The item boxes that this kart has collected in the race.
    int collectedItemCount = 0;

private:
    Ref<WeaponDef> currentWeapon;
};

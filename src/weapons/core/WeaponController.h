#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <memory>

class BaseSpawnable;
class ItemBoxController;
class Player;
class WeaponDef;

/// A kart's weapon slot: it takes one weapon from an item box, and turns each use into an object in the world. Only
/// the device that drives the kart fills it.
class WeaponController : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    void ManualUpdate();
    /// A weapon that is already held stays.
    void ReceiveItem(std::string_view weaponID);
    /// Nothing happens while the slot is empty, the kart is stunned, or the race is being left.
    void TryUseWeapon();
    /// The object that the first phase placed has gone off by itself.
    void DestroyPhasedWeapon();
    void ClearItem() { ChangeWeapon({}, 0); }

    bool HasWeapon() const { return static_cast<bool>(currentWeapon); }
    /// The weapon is one that makes the kart faster.
    bool HasBoost() const;
    /// An overcharge is running.
    bool HasInvincibility() const;
    /// Empty while nothing is held.
    std::string_view CurrentWeaponID() const;
    /// The object of the last use; empty once it is gone.
    const Ref<BaseSpawnable>& GetSpawnedItem() const { return spawned; }
    /// Whether a weapon was used since the last call.
    bool UsedWeaponFlag() { return std::exchange(usedWeaponFlag, false); }

    /// Weapon, whether the player used it. Before the use takes effect.
    static inline Event<std::string, bool> OnWeaponUsed;
    /// These two tell which weapons a new player meets in the first cup.
    static inline Event<std::string> CollectCrate;
    static inline Event<std::string> PowerUpActivated;

    /// Weapon, phase, uses left.
    Event<Ref<WeaponDef>, int, int> OnWeaponChanged;
    int BoxesCollected = 0;

private:
    enum class WeaponStatus { READY, USING, USED };

    std::shared_ptr<Player> GetPlayer() const;
    bool IsPlayersFirstRace() const;
    bool IsSpawnedAlive() const;
    void OpenBox(const ItemBoxController& box);
    void OnWeaponResponse(const std::string& weaponID, std::uint32_t memberID);
    WeaponStatus UseWeapon(const WeaponDef& weapon);
    WeaponStatus UseSecondPhase();
    void InitWeaponInstance(const WeaponDef& weapon);
    void ChangeWeapon(Ref<WeaponDef> weapon, int phase);

    Ref<WeaponDef> currentWeapon;
    int currentPhase = 0;
    int weaponUsesLeft = 0;
    int secondPhaseUses = 0;
    Ref<BaseSpawnable> spawned;
    /// The spawn id of the next object.
    std::uint16_t weaponUseID = 1;
    bool usedWeaponFlag = false;
};

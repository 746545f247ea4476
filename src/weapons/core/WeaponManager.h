#pragma once

#include "core/SingletonBehaviour.h"
#include "weapons/drops/WeaponDraw.h"

class BaseSpawnable;
class Message;
class Player;
class WeaponDef;
struct PackedValue;

/// One hit, by a weapon or a hazard, on any number of karts.
struct Damage {
    std::uint32_t shooterID = 0;
    /// -1: no item dealt it.
    std::int64_t itemID = -1;
    std::string weaponID;
    std::vector<std::uint32_t> hitPlayers;
    Vec3 hitPosition;
    /// Even if nobody was hit.
    bool clearItem = false;
};

/// A drop table that a race can be set up with.
struct WeaponsMode {
    static void Describe(Description<WeaponsMode>& d);

    std::string name;
    /// The key of the name that players see.
    std::string localization;
    DropTable itemList;
};

/// Owns the catalogue of weapons, draws them in races without a server, and carries all about them that passes
/// between the devices of a race: requests, hits, new objects and cleared ones. Offline the messages just go nowhere.
class WeaponManager : public SingletonBehaviour<WeaponManager> {
public:
    using Arguments = std::vector<PackedValue>;

    static void Describe(Description<WeaponManager>& d);

    void OnAwake() override;

    /// The first weapon for an unknown id.
    Ref<WeaponDef> GetWeaponWithID(std::string_view id) const;
    /// The nearest for an index outside the catalogue.
    Ref<WeaponDef> GetWeaponWithID(int index) const;
    Ref<WeaponDef> GetRandomWeapon(const Player& player, int position, float distanceToFirst);
    const WeaponDraw& GetDraw() const { return draw; }
    /// The game data's table for mode 0, and for one that doesn't exist.
    const DropTable& GetItemDrops(int itemMode = 0) const;
    /// In the player's language.
    std::vector<std::string> GetItemModeNames() const;

    /// The server answers with `OnWeaponResponse`, or never.
    void RequestWeapon(int position, float distanceToFirst, std::uint32_t memberID) const;
    /// Applies a hit that this device has decided, and tells the others. The item that hit is cleared.
    void SendDamageToAll(const Damage& damage) const;
    /// Tells the others of an object that was made here.
    void SendSpawn(const BaseSpawnable& item) const;

    /// Destroys a weapon's object on this device; `fallback` if its owner doesn't know it.
    void ClearItem(std::uint32_t ownerID, std::int64_t itemID, const Ref<SceneObject>& fallback = {}) const;
    /// Destroys the other objects round a blast; with `send`, on all devices.
    void ClearItemsRadius(const BaseSpawnable& blast, Vec3 position, float radius, bool send) const;
    void ClearAllItems(bool showEffects) const;

    /// Weapon, member.
    static inline Event<std::string, std::uint32_t> OnWeaponResponse;
    /// The weapon that cleared, and those that it cleared.
    static inline Event<std::string, const std::vector<std::string>&> OnItemCleared;
    /// Weapon, number of karts, whether the player fired it. Only on the device that decided the hit.
    static inline Event<std::string, int, bool> OnMultiHit;

    /// Every device of a room must have them in the same order.
    std::vector<Ref<WeaponDef>> weapons;
    /// By item mode. The first stands for the game data's table.
    std::vector<WeaponsMode> weaponsModes;
    /// In career races.
    std::vector<Ref<WeaponDef>> restrictedFromBots;

private:
    void ParseWeapons();
    void OnRaceStart();

    void HookMessages();
    void OnDataReceived(const Message& message);
    void ReceiveDamageRemote(const Arguments& arguments);
    void ReceiveClearItems(const Arguments& arguments);
    void RemoteSpawn(const Arguments& arguments);

    WeaponDraw draw;
};

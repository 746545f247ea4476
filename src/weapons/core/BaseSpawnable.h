#pragma once

#include "engine/scene/SceneObject.h"
#include "weapons/core/WeaponState.h"

#include <memory>
#include <set>

class InterpolateData;
class MyInterpolateController;
class Player;
class WeaponDef;
struct PackedValue;

/// The base of every object that the use of a weapon creates. It exists once on each device of a race: the owner's
/// announces it, and the copies follow its states or, where a class says so, run the same logic themselves.
/// A bot's objects belong to the room's master.
class BaseSpawnable : public Component {
public:
    /// Removes the items of the last race, and forgets their ids.
    static void Reset();
    static std::int64_t GetItemId(std::uint32_t ownerID, std::uint16_t spawnID);
    static bool IsItemDestroyed(std::int64_t itemId) { return DestroyedItems.contains(itemId); }
    /// For an item of which this device makes no copy, as on the podium: news of it is then late rather than wrong.
    static void Forgo(std::int64_t itemId) { DestroyedItems.insert(itemId); }

    void OnFixedStep() final;
    void OnLateFrame() override;
    void OnDestroy() override;

    /// Makes it an item of `owner` and runs `OnSpawn`. Once only.
    void SetIDs(const std::shared_ptr<Player>& owner, std::uint16_t spawnID, std::uint16_t weaponIndex);
    /// A further use of a weapon with two phases.
    virtual void ActivatePhase2();
    /// Destroys it on this device. Its trail lives on.
    void Remove();
    /// The same, in a burst of splinters.
    void Shatter();

    /// It may change: when a member leaves, the master takes over what is still flying.
    const Player& GetOwner() const { return *player; }
    /// This device decides what it does.
    bool IsOwner() const;
    std::int64_t ItemId() const { return itemId; }
    const std::string& weaponIdString() const;
    int GetPhase() const { return itemPhase; }
    /// False for a state of its kart, which no blast can clear away.
    virtual bool IsOnTrack() const { return true; }

    Bytes GetSendData() const;
    void OnDataReceived(std::span<const std::uint8_t> bytes, int offset);
    void ApplyState(const WeaponState& state);

    /// It is hidden meanwhile.
    bool IsCollidingWithKart = false;

protected:
    /// The owner simulates it and the copies follow. Otherwise its states are never sent.
    virtual bool IsTrackedByOwner() const { return true; }
    /// This device runs its logic, whoever owns it.
    virtual bool UpdateLocally() const { return false; }
    virtual bool IgnoreData() const { return false; }
    virtual bool SendsUdpData() const { return false; }
    /// An override places the object first and then calls this, so that the announcement carries the pose.
    virtual void OnSpawn();
    virtual void UpdateFixedLogic() {}

    /// Only the player who used the weapon hears it.
    void PlayForOwner(std::string_view soundID) const;
    void PlayAccent() const;
    /// Hits these members on every device; unless `staysAlive`, that is its end.
    void SendDamage(std::vector<std::uint32_t> hitPlayers, bool staysAlive = false) const;
    /// Destroys the other weapons near it.
    void ClearItemsAround(float radius) const;
    void SetVisible(bool show);

    /// The kart that used the weapon; empty once its driver has left.
    Ref<SceneObject> kart;

private:
    void UpdateMultiplayer(float positionWeight, float rotationWeight);
    void RecordInterpolation(Vec3 fromPosition, Quat fromRotation);
    void ItemDestroyed(const std::vector<PackedValue>& arguments);

    static inline std::set<std::int64_t> itemIds, DestroyedItems;

    std::shared_ptr<Player> player;
    Ref<WeaponDef> weapon;
    std::int64_t itemId = 0;
    int itemPhase = 0;
    /// The newest that was received.
    WeaponState latest;
    bool visible = true;
    Ref<InterpolateData> interpolation;
    Ref<MyInterpolateController> interpolator;
};

#pragma once

#include "engine/base/Bytes.h"
#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/documents/Json.h"

#include <map>
#include <memory>

class Player;
class Room;
class SceneObject;
class User;

/// One object of a room member whose state is kept in step over the network: its kart, or one of its weapons.
struct PlayerItem {
    using Reader = Function<void(std::span<const std::uint8_t> bytes, int offset)>;
    using Writer = Function<Bytes()>;

    /// Sends when it is due; less often while the connection can't keep up.
    void Update(float deltaTime);
    /// Only the device that drives the owner does.
    void Send() const;
    std::string ToString() const;

    std::int64_t ItemId = 0;
    Player* Owner = nullptr;
    /// Whether the owner's device sends its state; otherwise no device does.
    bool ControlledByOwner = false;
    bool SendsData = false;
    Ref<::SceneObject> SceneObject;
    Reader OnReceiveData;
    Writer GetBytes;
    float SendInterval = 0;
    /// Told the member that takes the item over when its owner leaves.
    Function<void(Player&)> OnOwnerChanged;

    float SendTimer = 0;
    /// What `SendInterval` has become under the connection's load; negative before the first update.
    float interval = -1;
};

/// One member of a room: the person at this device, another person, a computer driver or a recorded ghost.
/// Rooms and karts share it, so it outlives whichever of them goes first.
class Player {
public:
    static constexpr std::int64_t kartItem = 0;

    explicit Player(std::uint32_t id);

    /// Makes this the member of the person at this device, without items and with nothing published but the user.
    void Init();
    /// Also publishes the user in the client data.
    void SetUser(std::shared_ptr<::User> user);
    /// Computes `ClientDataDiff`: what has changed since the last call.
    void UpdateDeltaClientData();
    Json ClientDataMessage() const;
    /// All of the client data as a delta, for a server that knows none of it.
    Json ShareAllClientData();
    /// Applies a delta from the server and reads the user anew. Throws, changing nothing, if it doesn't fit.
    void ReceiveClientData(const Json& delta);

    /// Other devices write the client data, so a value that is missing or of the wrong kind gives `otherwise`.
    double DataNumber(std::string_view key, double otherwise) const;
    int DataInt(std::string_view key, int otherwise) const;
    bool DataFlag(std::string_view key) const;

    /// A second item with the same id is refused.
    void RegisterItem(std::int64_t itemId, Ref<SceneObject> object, bool controlledByOwner, bool sendsData,
                      PlayerItem::Reader read, PlayerItem::Writer write, float sendInterval);
    /// Empty before the kart is spawned and after it is gone.
    Ref<SceneObject> Kart() const;

    /// Another person.
    bool IsOtherPlayer() const { return !IsMe && !IsBot && !IsGhost; }
    /// Driven on another device.
    bool IsOtherOnlinePlayer() const { return !IsLocal() && (IsBot || !IsGhost); }
    /// Driven on this device.
    bool IsLocal() const;
    bool IsMaster() const;
    std::string Username() const;
    std::string UserGuid() const;
    std::string ToString() const;

    /// Negative when `a` comes first: finishers by time, then those who are still racing, then those without a time.
    static int CompareTimes(const Player& a, const Player& b);
    static int CompareTimes(const Json& a, const Json& b);
    static double SortedTime(double time);

    /// Delivers an item's frame, whose item id stands at `offset`.
    void OnReceiveData(std::span<const std::uint8_t> bytes, int offset);
    void ReceiveItemData(const PlayerItem& item, std::span<const std::uint8_t> bytes, int offset) const;
    /// Lets its items send.
    void Update(float deltaTime);

    /// Whether an item's object has been in this race and is gone; whoever spawns such objects knows.
    static inline Function<bool(std::int64_t itemId)> isItemDestroyed;

    std::uint32_t ID;
    /// An empty record for a member that has published none.
    std::shared_ptr<::User> User;
    Json ClientData = Json::Object();
    std::weak_ptr<::Room> Room;
    bool IsMe = false;
    bool IsBot = false;
    bool IsGhost = false;
    /// Null when nothing has changed.
    Json ClientDataDiff;
    std::map<std::int64_t, PlayerItem> PlayerItems;

private:
    const PlayerItem* FindItem(std::int64_t itemId) const;

    Json previousClientData = Json::Object();
};

/*
 * Keeps a room member's data and items in step with the other devices. Changes to `ClientData`
 * leave as a delta against what was last shared, and deltas from the server are patched in by
 * `ReceiveClientData`. Items take a quicker path: `Update` counts towards each item's next
 * sending, `PlayerItem::Send` writes a frame with the owner, the item and its state, and
 * `OnReceiveData` looks the item up by the id in the frame and hands the bytes to its reader.
 * Members are also ranked here by their times.
 */
#include "net/room/Player.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Delta.h"
#include "engine/scene/SceneObject.h"
#include "kart/data/KartManager.h"
#include "net/game/GameHelper.h"
#include "net/game/PeerData.h"
#include "net/room/RoomKeys.h"
#include "net/transport/KartFrame.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/SocketConnection.h"
#include "race/core/LevelManager.h"

namespace {

int CompareTimeMembers(const Json& a, const Json& b, std::string_view key) {
    const double first = Player::SortedTime(NumberOr(a, key, -1));
    const double second = Player::SortedTime(NumberOr(b, key, -1));
    return (first > second) - (first < second);
}

/// A record that can't be read must not keep its member out of the room.
std::shared_ptr<User> ReadPublishedUser(const Json& clientData) {
    try {
        auto user = std::make_shared<User>(Read<User>(clientData["User"]));
        // A record that can be read but has no object as its `UserData` is replaced by an empty
        // user as well, though without a log entry.
        if (user->UserData.IsObject())
            return user;
    } catch (const JsonError& error) {
        Log::Error(fmt::format("A member's user can't be read: {}", error.what()));
    }
    return std::make_shared<User>();
}

} // namespace

void PlayerItem::Update(float deltaTime) {
    constexpr float intervalUnderBacklog = 0.5f;
    const std::shared_ptr<SocketConnection>& connection = GameHelper::Instance()->netClient.Tcp;
    if (!connection)
        return;
    // Negative marks the first update, which starts at the item's own interval instead of easing
    // up from -1.
    if (interval < 0)
        interval = SendInterval;
    // Moves towards the target by the frame's share of a second. With a `SendInterval` of 0.1 and
    // a backlog, a frame of 0.02 s gives 0.1 + 0.4 * 0.02 = 0.108. The clamp keeps a frame of more
    // than a second from overshooting.
    interval = Lerp(interval, connection->HasBacklog() ? intervalUnderBacklog : SendInterval, Clamp01(Time::Delta()));
    SendTimer += deltaTime;
    if (SendTimer >= interval) {
        SendTimer = 0;
        Send();
    }
}

void PlayerItem::Send() const {
    if (!ControlledByOwner || !SendsData || !Owner->IsLocal())
        return;
    if (!GetBytes) {
        Log::Error(fmt::format("Cannot send. GetBytes is null for player {}, item {}", Owner->ID, ItemId));
        return;
    }
    // The frame holds the owner's id, the item's id in 64 bits and then the state; receivers
    // depend on this order. A kart's marker goes behind the state, so it shifts nothing before it.
    Bytes frame;
    MultiplayerHelper::BufferAddUInt(frame, Owner->ID);
    MultiplayerHelper::BufferAddLong(frame, ItemId);
    MultiplayerHelper::BufferAddBuffer(frame, GetBytes());
    if (ItemId == Player::kartItem)
        MultiplayerHelper::BufferAddBuffer(frame, ToBytes(kartFrameMarker));
    GameHelper::Instance()->Send(Message::Relay(std::move(frame)));
}

std::string PlayerItem::ToString() const {
    return fmt::format("{} = {}", ItemId, SceneObject ? SceneObject->name : "NULL");
}

Player::Player(std::uint32_t id) : ID(id), User(std::make_shared<::User>()) {}

void Player::Init() {
    IsMe = true;
    PlayerItems.clear();
    ClientData = Json::Object();
    // Emptied together with `ClientData`, so that the next delta holds everything, the user
    // included.
    previousClientData = Json::Object();
    SetUser(::User::Me());
}

void Player::SetUser(std::shared_ptr<::User> user) {
    if (!user)
        return;
    User = std::move(user);
    // Paint job, trail and parts are chosen on this device; selecting the kart again writes them into its record.
    // Bots are left out since their small ids may equal the player's.
    if (IsMe && User->IsPlayer())
        KartManager::Instance()->SelectKart(KartManager::Instance()->SelectedKartIndex());
    // Has to follow the selection above, which writes into the record that is published here.
    ClientData.Set("User", User->GetPublicObject());
}

void Player::UpdateDeltaClientData() {
    ClientDataDiff = Diff(previousClientData, ClientData);
    // Moves the baseline on, so the caller must use the delta now: a second call without a change
    // in between sets `ClientDataDiff` to null.
    if (!ClientDataDiff.IsNull())
        previousClientData = ClientData;
}

Json Player::ClientDataMessage() const {
    return Json::Object({{"ID", ID}, {"ClientData", ClientDataDiff}});
}

Json Player::ShareAllClientData() {
    // Against an empty baseline the delta is the whole of `ClientData`. The call below then sets
    // the baseline, so later updates carry only what changed after this.
    previousClientData = Json::Object();
    UpdateDeltaClientData();
    return ClientDataDiff;
}

void Player::ReceiveClientData(const Json& delta) {
    // If the patch throws, the assignment doesn't happen and the old data stay. The user is then
    // read from the patched whole, since a delta may carry only a part of it.
    ClientData = PatchObject(ClientData, delta);
    User = ReadPublishedUser(ClientData);
}

double Player::DataNumber(std::string_view key, double otherwise) const {
    return NumberOr(ClientData, key, otherwise);
}

int Player::DataInt(std::string_view key, int otherwise) const {
    return IntOr(ClientData, key, otherwise);
}

bool Player::DataFlag(std::string_view key) const {
    return ClientData[key] == Json(true);
}

void Player::RegisterItem(std::int64_t itemId, Ref<SceneObject> object, bool controlledByOwner, bool sendsData,
                          PlayerItem::Reader read, PlayerItem::Writer write, float sendInterval) {
    PlayerItem item{itemId,           this,        controlledByOwner, sendsData, std::move(object), std::move(read),
                    std::move(write), sendInterval};
    // `emplace` doesn't overwrite, so the first item keeps its object, reader and timer.
    if (!PlayerItems.emplace(itemId, std::move(item)).second)
        Log::Error(fmt::format("Receiving duplicate item: {} playerid: {}", itemId, ID));
}

void Player::OnReceiveData(std::span<const std::uint8_t> bytes, int offset) {
    if (!LevelManager::Instance()->IsLevel())
        return;
    // The id takes 8 bytes, so a shorter rest is turned away before it is read.
    if (!MultiplayerHelper::Holds(bytes, offset, sizeof(std::int64_t))) {
        Log::Error(fmt::format("A frame of player {} names no item", ID));
        return;
    }
    const std::int64_t itemId = MultiplayerHelper::BufferReadLong(bytes, offset);
    // Others begin to send while this device is still loading the track.
    if (itemId == kartItem && !Kart())
        return;
    // A weapon's last states are still on their way when it has hit here.
    if (itemId != kartItem && isItemDestroyed && isItemDestroyed(itemId))
        Log::Info(fmt::format("Item is already destroyed {}", itemId));
    else if (const PlayerItem* item = FindItem(itemId))
        ReceiveItemData(*item, bytes, offset);
    else
        Log::Error(fmt::format("Player {} does not have item {}", ID, itemId));
}

// An item may have been handed to the master since its frame was sent. What is driven here, no other device may move.
const PlayerItem* Player::FindItem(std::int64_t itemId) const {
    if (const auto own = PlayerItems.find(itemId); own != PlayerItems.end())
        return &own->second;
    const PlayerItem* handedOn = GameHelper::Instance()->GetRoom()->GetItem(itemId);
    return handedOn && !handedOn->Owner->IsLocal() ? handedOn : nullptr;
}

void Player::ReceiveItemData(const PlayerItem& item, std::span<const std::uint8_t> bytes, int offset) const {
    if (!item.OnReceiveData)
        Log::Error(fmt::format("Player {} does not have function for item {}", ID, item.ItemId));
    else if (item.SceneObject)
        item.OnReceiveData(bytes, offset);
}

void Player::Update(float deltaTime) {
    for (auto& [id, item] : PlayerItems)
        if (item.SceneObject)
            item.Update(deltaTime);
}

Ref<SceneObject> Player::Kart() const {
    const auto found = PlayerItems.find(kartItem);
    return found == PlayerItems.end() ? nullptr : found->second.SceneObject;
}

bool Player::IsLocal() const {
    // Bots are driven by the master's device, so a change of master can change the answer during a
    // race.
    return IsMe || (IsBot && GameHelper::Instance()->GetPlayer()->IsMaster());
}

bool Player::IsMaster() const {
    // The reference is weak, so the room may be gone; a member without one is no master.
    const std::shared_ptr<::Room> room = Room.lock();
    return room && room->MasterClientID == ID;
}

std::string Player::Username() const {
    return User && !User->Username.empty() ? User->Username : "Player";
}

std::string Player::UserGuid() const {
    return User ? User->UserGuid : "";
}

std::string Player::ToString() const {
    return fmt::format("{}. {}", ID, Username());
}

int Player::CompareTimes(const Player& a, const Player& b) {
    return CompareTimeMembers(a.ClientData, b.ClientData, RoomKeys::totalTime);
}

int Player::CompareTimes(const Json& a, const Json& b) {
    return CompareTimeMembers(a, b, "Time");
}

// Maps a time to a sort key: 83.2 stays as it is, 0 becomes half the largest double and -1 the
// largest, so the three rank in that order.
double Player::SortedTime(double time) {
    constexpr double last = std::numeric_limits<double>::max();
    if (time < 0)
        return last;
    return time == 0 ? last / 2 : time;
}

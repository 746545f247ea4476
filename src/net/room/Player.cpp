#include "net/room/Player.h"

#include "backend/player/User.h"
#include "engine/documents/Delta.h"
#include "engine/scene/SceneObject.h"
#include "kart/data/KartManager.h"
#include "net/game/GameHelper.h"
#include "net/game/PeerData.h"

namespace {

int CompareTimeMembers(const Json& a, const Json& b, std::string_view key) {
    const double first = Player::SortedTime(NumberOr(a, key, -1));
    const double second = Player::SortedTime(NumberOr(b, key, -1));
    return (first > second) - (first < second);
}

} // namespace

Player::Player(std::uint32_t id) : ID(id), User(std::make_shared<::User>()) {}

void Player::Init() {
    IsMe = true;
    PlayerItems.clear();
    ClientData = Json::Object();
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
    ClientData.Set("User", User->GetPublicObject());
}

void Player::UpdateDeltaClientData() {
    ClientDataDiff = Diff(previousClientData, ClientData);
    if (!ClientDataDiff.IsNull())
        previousClientData = ClientData;
}

Json Player::ClientDataMessage() const {
    return Json::Object({{"ID", ID}, {"ClientData", ClientDataDiff}});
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
    if (!PlayerItems.emplace(itemId, std::move(item)).second)
        Log::Error(fmt::format("Receiving duplicate item: {} playerid: {}", itemId, ID));
}

Ref<SceneObject> Player::Kart() const {
    const auto found = PlayerItems.find(kartItem);
    return found == PlayerItems.end() ? nullptr : found->second.SceneObject;
}

bool Player::IsLocal() const {
    return IsMe || (IsBot && GameHelper::Instance()->GetPlayer()->IsMaster());
}

bool Player::IsMaster() const {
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
    return CompareTimeMembers(a.ClientData, b.ClientData, "TotalTime");
}

int Player::CompareTimes(const Json& a, const Json& b) {
    return CompareTimeMembers(a, b, "Time");
}

double Player::SortedTime(double time) {
    constexpr double last = std::numeric_limits<double>::max();
    if (time < 0)
        return last;
    return time == 0 ? last / 2 : time;
}

/*
 * Carries weapon events between the devices of a race. The device that decides a hit or makes an
 * object applies it at home and sends a call; the others read the same arguments in the same order
 * and repeat the effect on their own copies. Both sides find an object through its owner's
 * PlayerItems, by owner and item id. Weapon requests take another path: they go out as a command,
 * and the answer comes back through OnDataReceived as an event. Objects can end at different times
 * on different devices, so a missing item is an expected case here.
 */
#include "weapons/core/WeaponManager.h"

#include "engine/documents/Codes.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/effects/ParticleManager.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/drops/WeaponIds.h"

#include <fmt/format.h>

namespace {

/// Below it lie karts and hazards: a weapon's id has its owner's in the upper half.
constexpr std::int64_t firstWeaponItem = 100;

std::shared_ptr<Player> FindMember(std::uint32_t id) {
    return GameHelper::Instance()->GetRoom()->GetPlayer(id, true);
}

// Null if the member or the item is unknown. An entry can outlast its object, so callers check
// SceneObject as well. The pointer leads into the member's own map and must not be kept once the
// entry may have gone.
const PlayerItem* FindItemOf(std::uint32_t ownerID, std::int64_t itemID) {
    const std::shared_ptr<Player> owner = FindMember(ownerID);
    return owner && owner->PlayerItems.contains(itemID) ? &owner->PlayerItems.at(itemID) : nullptr;
}

// Collects the items of all members first, so that callers can destroy them without walking the
// maps that hold them. Ghosts' items, karts and destroyed objects are left out.
std::vector<Ref<BaseSpawnable>> LiveItems() {
    std::vector<Ref<BaseSpawnable>> items;
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers())
        for (const auto& [id, item] : member->PlayerItems)
            if (!member->IsGhost && id != Player::kartItem && item.SceneObject && !item.SceneObject->IsDestroyed())
                items.push_back(item.SceneObject->Get<BaseSpawnable>());
    return items;
}

/// A kart that is hit shows its own explosion; this is the one of a miss, and of weapons that hit an area.
void ShowBlast(const Damage& damage) {
    const bool surroundsShooter = damage.weaponID == WeaponIds::horn || damage.weaponID == WeaponIds::emp;
    if (!damage.hitPlayers.empty() && !surroundsShooter && damage.weaponID != WeaponIds::bigRocket)
        return;
    Log::Info("no one got hit");
    const Ref<ParticleManager>& particles = ParticleManager::Instance();
    // A bigRocket that hit two karts still explodes at hitPosition. The horn and the emp explode
    // at the shooter's kart instead and are given its transform, hit or miss; without that kart
    // they show nothing.
    if (particles && !surroundsShooter)
        particles->CreateExplosion(damage.hitPosition, damage.weaponID);
    else if (const Ref<SceneObject> kart = Racers::KartOf(damage.shooterID); particles && kart)
        particles->CreateExplosion(kart->transform->Position(), damage.weaponID, kart->transform);
}

void HitKarts(const Damage& damage) {
    // The list is the same on each device that gets the message. An id without a kart here is
    // passed over, and the rest are still hit.
    for (const std::uint32_t id : damage.hitPlayers)
        if (const Ref<SceneObject> kart = Racers::KartOf(id))
            kart->Get<DamageController>()->ReceiveDamageThisClient(damage.shooterID, damage.weaponID);
}

/// As this device sees it; empty if it doesn't know the item, or has let its copy go before the news came.
std::string GetWeaponIDFromItemID(std::uint32_t shooterID, std::int64_t itemID) {
    Log::Info(fmt::format("get weapon with shooter: {}, item: {}", shooterID, itemID));
    if (!FindMember(shooterID))
        return {};
    // Karts and hazards have no weapon object to look up, so an id such as 12 or -1 counts as a
    // boost, provided that the shooter is in the room.
    if (itemID < firstWeaponItem)
        return std::string(WeaponIds::boost);
    Log::Info("try find player item");
    const PlayerItem* item = FindItemOf(shooterID, itemID);
    if (!item)
        return {};
    if (!item->SceneObject) {
        Log::Info("weapon item not found!");
        return {};
    }
    const std::string& weaponID = item->SceneObject->Get<BaseSpawnable>()->weaponIdString();
    Log::Info("found item, weaponID" + weaponID);
    return weaponID;
}

void UseRemoteWeapon(const std::shared_ptr<Player>& owner, const WeaponDef& weapon, const WeaponState& state) {
    // No copy is made if the weapon has no prefab, keeps its object to its owner's device, or
    // belongs to a kart that isn't here. The item's id, built from owner and spawn id, goes to
    // Forgo instead.
    if (!weapon.itemPrefab || weapon.ignoreRemoteSpawn || !Racers::KartOf(owner->ID))
        return BaseSpawnable::Forgo(BaseSpawnable::GetItemId(owner->ID, state.spawnID));
    const Ref<BaseSpawnable> copy =
        SceneObject::Create(weapon.itemPrefab, state.position, state.rotation)->Get<BaseSpawnable>();
    copy->SetIDs(owner, state.spawnID, weapon.ID);
    copy->ApplyState(state);
}

} // namespace

// Calls from other devices go straight to their handlers, while the server's answers must be
// picked out of the general messages in OnDataReceived.
void WeaponManager::HookMessages() {
    RPCHelper& calls = GameHelper::Instance()->rpcHelper;
    calls.Hook(this, &WeaponManager::RemoteSpawn, WeaponCalls::remoteSpawn);
    calls.Hook(this, &WeaponManager::ReceiveDamageRemote, WeaponCalls::damage);
    calls.Hook(this, &WeaponManager::ReceiveClearItems, WeaponCalls::clearItems);
    GameHelper::OnDataReceived.Add(this, &WeaponManager::OnDataReceived);
    GameHelper::OnReset.Add(this, [] { BaseSpawnable::Reset(); });
    Player::isItemDestroyed = BaseSpawnable::IsItemDestroyed;
}

void WeaponManager::RequestWeapon(int position, float distanceToFirst, std::uint32_t memberID) const {
    // The distance is the value of "RequestWeapon" itself. The member's ID goes along because one
    // device may ask for several karts, and the answer names its member in the same way.
    GameHelper::Instance()->Send(
        Message::Command(Json::Object({{"RequestWeapon", distanceToFirst}, {"Position", position}, {"ID", memberID}})));
}

void WeaponManager::OnDataReceived(const Message& message) {
    // Other messages pass through here too. Only a command whose "Weapon" is a text counts as an
    // answer.
    const Json* command = message.IsCommand() ? message.Json() : nullptr;
    if (command && (*command)["Weapon"].IsText())
        OnWeaponResponse.Raise((*command)["Weapon"].AsText(), command->Get<std::uint32_t>("ID"));
}

void WeaponManager::SendDamageToAll(const Damage& damage) const {
    if (damage.weaponID.empty()) {
        Log::Error("send damage, weaponID null!");
        return;
    }
    ShowBlast(damage);
    // A single hit raises nothing; two karts are the least.
    if (damage.hitPlayers.size() > 1)
        OnMultiHit.Raise(damage.weaponID, static_cast<int>(damage.hitPlayers.size()),
                         damage.shooterID == GameHelper::Instance()->GetPlayer()->ID);
    HitKarts(damage);

    const Vec3& place = damage.hitPosition;
    // ReceiveDamageRemote reads these values by position, so a change of order or type must be
    // made in both places.
    WeaponCalls::Send(WeaponCalls::damage, {damage.shooterID, WeaponCalls::ListOf(damage.hitPlayers), damage.itemID,
                                            place.x, place.y, place.z, damage.weaponID});
    const bool outlivesHits = damage.weaponID == WeaponIds::overcharge;
    if (outlivesHits && !damage.hitPlayers.empty())
        Log::Info("don't clear overcharge");
    // An ordinary weapon that hit one kart is cleared, and one that missed stays. An overcharge
    // stays even after hitting three karts. With clearItem set, each of them goes. This comes
    // last, once the hit has been shown, applied and sent.
    if (damage.clearItem || (!damage.hitPlayers.empty() && !outlivesHits))
        ClearItem(damage.shooterID, damage.itemID);
}

void WeaponManager::ReceiveDamageRemote(const Arguments& arguments) {
    Log::Info("receive damage remote");
    Damage damage;
    Vec3& place = damage.hitPosition;
    std::string sentWeaponID;
    if (!WeaponCalls::Read(WeaponCalls::damage, arguments, damage.shooterID, damage.hitPlayers, damage.itemID, place.x,
                           place.y, place.z, sentWeaponID))
        return;
    Log::Info(fmt::format("shooterID: {}", damage.shooterID));
    Log::Info(fmt::format("hitPlayers: {}", fmt::join(damage.hitPlayers, ",")));
    Log::Info(fmt::format("itemId: {}", damage.itemID));
    Log::Info(fmt::format("hitPosition: ({}, {}, {})", place.x, place.y, place.z));

    // The item known here names the weapon first. The name that was sent serves only when the
    // shooter, the item or its object can't be found, for instance because the copy has already
    // ended.
    damage.weaponID = GetWeaponIDFromItemID(damage.shooterID, damage.itemID);
    if (damage.weaponID.empty()) {
        Log::Info(fmt::format("Weapon item not found {}, weapon ID should be {}", damage.itemID, sentWeaponID));
        damage.weaponID = sentWeaponID;
    }
    if (damage.weaponID.empty()) {
        Log::Error("weapon ID was null, weapon was: ");
        return;
    }
    Log::Info("weapon: " + damage.weaponID);
    ShowBlast(damage);
    HitKarts(damage);
    if (damage.weaponID != WeaponIds::overcharge)
        ClearItem(damage.shooterID, damage.itemID);
}

void WeaponManager::SendSpawn(const BaseSpawnable& item) const {
    // The packet holds the moving state in binary form, so it is turned into Base64 text to travel
    // as one argument. Owner and item id stand outside it.
    WeaponCalls::Send(WeaponCalls::remoteSpawn,
                      {item.GetOwner().ID, item.ItemId(), item.weaponIdString(), Codes::ToBase64(item.GetSendData())});
}

void WeaponManager::RemoteSpawn(const Arguments& arguments) {
    std::uint32_t ownerID = 0;
    std::int64_t itemID = 0;
    std::string weaponID, packet;
    if (!WeaponCalls::Read(WeaponCalls::remoteSpawn, arguments, ownerID, itemID, weaponID, packet))
        return;
    const std::shared_ptr<Player> owner = FindMember(ownerID);
    if (!owner) {
        Log::Error(fmt::format("Could not find player with id {}", ownerID));
    } else if (owner->IsLocal()) {
        // Its object would be flown, announced and set off here, in the name of somebody who never fired it.
        Log::Error(fmt::format("Another device may not use a weapon for player {}", ownerID));
    } else if (const auto state = WeaponState::Read(Codes::FromBase64(packet).value_or(Bytes{}), 0)) {
        Log::Info(fmt::format("OnPlayerItemNotFound: {} {}", state->weaponID, state->spawnID));
        // The index inside the packet picks the weapon, not the weaponID text beside it. This is
        // why the catalogues of all devices need the same order; an index past the end gives the
        // last weapon.
        UseRemoteWeapon(owner, *GetWeaponWithID(state->weaponID), *state);
    }
}

void WeaponManager::ClearItem(std::uint32_t ownerID, std::int64_t itemID, const Ref<SceneObject>& fallback) const {
    Log::Info(fmt::format("clear item: {}", itemID));
    if (itemID < firstWeaponItem)
        return;
    const PlayerItem* item = FindItemOf(ownerID, itemID);
    // An unknown id is an error only if it isn't noted as destroyed. An item that ended here
    // earlier gets a plain log line.
    if (!item && !BaseSpawnable::IsItemDestroyed(itemID))
        Log::Error(fmt::format("can't clear item, doesn't exits: {} destroy local object", itemID));
    else if (!item || !item->SceneObject) // It has ended here before the news came.
        Log::Info(fmt::format("can't clear item, weaponItem null. {}, gameobject: {}", itemID,
                              fallback ? fallback->name : ""));
    // The item's own object comes first, then the fallback. With neither, nothing is removed.
    if (const Ref<SceneObject>& doomed = item && item->SceneObject ? item->SceneObject : fallback)
        doomed->Get<BaseSpawnable>()->Remove();
}

void WeaponManager::ClearItemsRadius(const BaseSpawnable& blast, Vec3 position, float radius, bool send) const {
    std::vector<std::string> cleared;
    PackedList itemIDs, ownerIDs;
    for (const Ref<BaseSpawnable>& item : LiveItems()) {
        // The blast's own object is spared, and so is one exactly on the edge: with a radius of 5,
        // an item at 4.9 shatters and one at 5 stays.
        if (item.Get() == &blast || !item->IsOnTrack() || !(Distance(position, item->transform->Position()) < radius))
            continue;
        // The ids are noted before Shatter, while the item is still whole. Both lists grow
        // together, so equal places belong to one item.
        cleared.push_back(item->weaponIdString());
        itemIDs.emplace_back(item->ItemId());
        ownerIDs.emplace_back(item->GetOwner().ID);
        item->Shatter();
    }
    // Raised even when nothing was in reach, with an empty list.
    OnItemCleared.Raise(blast.weaponIdString(), cleared);
    if (send)
        WeaponCalls::Send(WeaponCalls::clearItems, {std::move(itemIDs), std::move(ownerIDs)});
}

void WeaponManager::ReceiveClearItems(const Arguments& arguments) {
    std::vector<std::int64_t> itemIDs;
    std::vector<std::uint32_t> ownerIDs;
    // The sender has already chosen the items, so no distance is measured here. Ids pair up by
    // place, and surplus ones are ignored: three items with two owners clear two.
    if (WeaponCalls::Read(WeaponCalls::clearItems, arguments, itemIDs, ownerIDs))
        for (std::size_t i = 0; i < std::min(itemIDs.size(), ownerIDs.size()); ++i)
            ClearItem(ownerIDs[i], itemIDs[i]);
}

void WeaponManager::ClearAllItems(bool showEffects) const {
    // Objects of ghosts stay, since LiveItems leaves them out.
    for (const Ref<BaseSpawnable>& item : LiveItems())
        showEffects ? item->Shatter() : item->Remove();
}

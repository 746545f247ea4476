/*
 * Runs a kart's weapon slot from the item box to the last use. A box leads to ReceiveItem directly
 * or, online, through a request that OnWeaponResponse answers. TryUseWeapon then spends a use or a
 * second phase, and the returned status decides what becomes of the slot. ChangeWeapon sets weapon
 * and phase together and tells the listeners, with weaponUsesLeft as the count they see.
 */
#include "weapons/core/WeaponController.h"

#include "engine/physics/Collider.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/emotes/VanityActionManager.h"
#include "presentation/sound/HapticsManager.h"
#include "presentation/sound/SoundManager.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/objects/OverchargeController.h"
#include "weapons/pickups/ItemBoxController.h"

#include <algorithm>

void WeaponController::OnCreate() {
    WeaponManager::OnWeaponResponse.Add(this, &WeaponController::OnWeaponResponse);
}

void WeaponController::OnDestroy() {
    // The event is static and outlives this component, so the handler has to come off it.
    WeaponManager::OnWeaponResponse.Remove(this, &WeaponController::OnWeaponResponse);
}

std::shared_ptr<Player> WeaponController::GetPlayer() const {
    return Get<MultiplayerCar>()->GetPlayer();
}

bool WeaponController::IsPlayersFirstRace() const {
    return GetPlayer()->IsMe && FtueCupController::Instance()->GetFtueCupRaceIndex() == 0;
}

bool WeaponController::IsSpawnedAlive() const {
    return spawned && !spawned->IsDestroyed();
}

std::string_view WeaponController::CurrentWeaponID() const {
    return currentWeapon ? currentWeapon->weaponID : std::string_view{};
}

bool WeaponController::HasBoost() const {
    const std::string_view id = CurrentWeaponID();
    return id == WeaponIds::boost || id == WeaponIds::explosiveBoost || id == WeaponIds::overcharge;
}

// Searches the player's living objects, not the slot: an overcharge protects for as long as its
// object exists, even when the slot holds something else by then.
bool WeaponController::HasInvincibility() const {
    return std::ranges::any_of(GetPlayer()->PlayerItems, [](const auto& entry) {
        const Ref<SceneObject>& item = entry.second.SceneObject;
        return item && !item->IsDestroyed() && item->Get<OverchargeController>();
    });
}

// Runs for remote karts too, which take the box and count it; only a local player goes on to get a
// weapon from it.
void WeaponController::OnTrigger(Phase phase, Ref<Collider> other) {
    const Ref<ItemBoxController> box = phase == Phase::Enter ? other->Get<ItemBoxController>() : nullptr;
    if (!box || box->IsTaken())
        return;
    box->Collect(MyInterpolateController::DrawnPlace(*object)->object);
    ++BoxesCollected;
    const std::shared_ptr<Player> player = GetPlayer();
    if (player->IsBot && VanityActionManager::Instance())
        VanityActionManager::Instance()->DoBotVanityAction(BotEmoteEvent::CollectPowerup, player->ID);
    if (player->IsLocal())
        OpenBox(*box);
}

// An item set on the box wins over any draw. Offline the draw happens here, while online it is
// asked for only when the slot is empty. With a full slot the last branch just plays the sound
// that ReceiveItem would have played.
void WeaponController::OpenBox(const ItemBoxController& box) {
    const std::shared_ptr<Player> player = GetPlayer();
    const int position = Get<LapCheck>()->GetCurrentPosition();
    const float distanceToFirst = Get<LapCheck>()->GetDistanceToFirst();
    if (!box.overrideItemID.empty())
        ReceiveItem(box.overrideItemID);
    else if (!GameManager::IsOnline())
        ReceiveItem(WeaponManager::Instance()->GetRandomWeapon(*player, position, distanceToFirst)->weaponID);
    else if (!currentWeapon)
        WeaponManager::Instance()->RequestWeapon(position, distanceToFirst, player->ID);
    else if (player->IsMe)
        SoundManager::PlaySound2D("BOX_COLLECT");
}

// The answer reaches the controller of each kart that is listening, so all but the one of the
// named local member must ignore it.
void WeaponController::OnWeaponResponse(const std::string& weaponID, std::uint32_t memberID) {
    const std::shared_ptr<Player> player = GetPlayer();
    if (!player || player->ID != memberID || !player->IsLocal())
        return;
    Log::Info(fmt::format("receive item from server: {0}:{0} is local:True", memberID));
    ReceiveItem(weaponID);
}

void WeaponController::ReceiveItem(std::string_view weaponID) {
    if (GetPlayer()->IsMe)
        SoundManager::PlaySound2D("BOX_COLLECT");
    if (currentWeapon) {
        Log::Info("already had a weapon");
    } else {
        const Ref<WeaponDef> weapon = WeaponManager::Instance()->GetWeaponWithID(weaponID);
        // The counts are set before ChangeWeapon, which passes weaponUsesLeft on to the listeners.
        weaponUsesLeft = weapon->totalUses;
        secondPhaseUses = weapon->secondPhaseUses;
        ChangeWeapon(weapon, 0);
    }
    if (IsPlayersFirstRace())
        CollectCrate.Raise(currentWeapon->weaponID);
}

void WeaponController::TryUseWeapon() {
    if (!currentWeapon || Get<DamageController>()->IsTakingDamage() || LevelManager::Instance()->IsLoading())
        return;
    // Held apart from the slot, which may be emptied while UseWeapon still reads the definition.
    const Ref<WeaponDef> weapon = currentWeapon;
    const bool isMe = GetPlayer()->IsMe;
    if (isMe)
        HapticsManager::PlayHaptic(ZestHapticType::Shoot);
    // Raised before the use, so listeners still find the weapon in the slot and its count not yet
    // lowered.
    OnWeaponUsed.Raise(weapon->weaponID, isMe);
    const WeaponStatus status = UseWeapon(*weapon);
    // Not `weapon`: the use itself may have emptied the slot.
    if (status == WeaponStatus::USED || !currentWeapon)
        ClearItem();
    else
        ChangeWeapon(currentWeapon, status == WeaponStatus::USING ? 1 : 0);
    // Goes up after second phases too, so the numbers of spawned objects may have gaps.
    ++weaponUseID;
}

// A weapon with 3 uses and one phase returns READY at 2 and 1 left, and USED at 0. One with two
// phases returns USING after it has spawned its object, which puts the slot in phase 1 and sends
// the next use to UseSecondPhase.
WeaponController::WeaponStatus WeaponController::UseWeapon(const WeaponDef& weapon) {
    usedWeaponFlag = true;
    if (IsPlayersFirstRace())
        PowerUpActivated.Raise(weapon.weaponID);
    if (weapon.isMultiPhase && currentPhase > 0)
        return UseSecondPhase();
    InitWeaponInstance(weapon);
    --weaponUsesLeft;
    if (weapon.isMultiPhase)
        return WeaponStatus::USING;
    return weaponUsesLeft > 0 ? WeaponStatus::READY : WeaponStatus::USED;
}

// With 2 second-phase uses the first returns USING and the next USED. If the object is gone, READY
// puts the slot back in phase 0, and the use after that spawns a new object.
WeaponController::WeaponStatus WeaponController::UseSecondPhase() {
    // Somebody else's blast has cleared it away, so its owner may begin again.
    if (!IsSpawnedAlive())
        return weaponUsesLeft > 0 || secondPhaseUses > 0 ? WeaponStatus::READY : WeaponStatus::USED;
    spawned->ActivatePhase2();
    return --secondPhaseUses > 0 ? WeaponStatus::USING : WeaponStatus::USED;
}

// A weapon without a prefab spawns nothing, yet UseWeapon still counts the use. For a bot whose
// last item has number 7 while weaponUseID is 2, the new object gets 8, so that it doesn't share
// an id with an earlier one.
void WeaponController::InitWeaponInstance(const WeaponDef& weapon) {
    if (!weapon.itemPrefab)
        return;
    // A bot that this device has taken over has used numbers up under its earlier master.
    if (const Player& owner = *GetPlayer(); owner.IsBot && !owner.PlayerItems.empty())
        weaponUseID = std::max<std::uint16_t>(weaponUseID, owner.PlayerItems.rbegin()->first + 1);
    spawned =
        SceneObject::Create(weapon.itemPrefab, transform->Position(), transform->Rotation())->Get<BaseSpawnable>();
    spawned->SetIDs(GetPlayer(), weaponUseID, weapon.ID);
}

// Uses fall below zero when a cleared weapon is begun again: they must not count as uses left.
void WeaponController::DestroyPhasedWeapon() {
    // With 2 uses left the same weapon returns to phase 0; with 0 or -1 the slot is emptied.
    ChangeWeapon(weaponUsesLeft > 0 ? currentWeapon : nullptr, 0);
}

// TNT can end without a further use that would notice it, so its slot is cleared here. Other
// weapons with two phases find out in UseSecondPhase.
void WeaponController::ManualUpdate() {
    if (currentPhase > 0 && CurrentWeaponID() == WeaponIds::tnt && !IsSpawnedAlive())
        ClearItem();
}

void WeaponController::ChangeWeapon(Ref<WeaponDef> weapon, int phase) {
    currentWeapon = std::move(weapon);
    currentPhase = phase;
    // Before the event, so that an empty slot is always announced with no uses left.
    if (!currentWeapon)
        weaponUsesLeft = 0;
    OnWeaponChanged.Raise(currentWeapon, phase, weaponUsesLeft);
}

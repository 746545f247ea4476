/*
 * Runs the life of a spawned weapon item on each device. SetIDs ties it to its owner, registers it
 * for network data and calls OnSpawn; until then the step methods do nothing. OnFixedStep moves
 * the items this device computes, while copies glide in OnLateFrame towards the latest state,
 * which OnDataReceived and ApplyState fill. The items share itemIds and DestroyedItems, by which
 * ids in use and ids already destroyed are known.
 */
#include "weapons/core/BaseSpawnable.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MyInterpolateController.h"
#include "net/room/Player.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/sound/SoundManager.h"
#include "weapons/core/DetachAndDestroy.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponFlourish.h"
#include "weapons/core/WeaponManager.h"

namespace {

constexpr float UpdateInterval = 1.0f / 15;
/// After so many seconds without a state a copy jumps to the next one.
constexpr double longestGlide = 1;
/// No clock is off by more. A state from beyond it would make all later ones look old.
constexpr double mostSecondsAhead = 10;
// Of the way to the newest state, a second.
constexpr float followSpeed = 5;
// Turns catch up three times as fast as positions.
constexpr float followTurnSpeed = 15;

} // namespace

void BaseSpawnable::Reset() {
    // The scene may run on for a moment, but the room that knew its items is gone.
    for (const Ref<BaseSpawnable>& item : Scenes::FindAll<BaseSpawnable>())
        item->Remove();
    itemIds.clear();
    DestroyedItems.clear();
}

std::int64_t BaseSpawnable::GetItemId(std::uint32_t ownerID, std::uint16_t spawnID) {
    // The owner fills the upper 32 bits and the spawn number the lower ones, so two owners can't
    // clash: owner 3 with spawn 7 gives 12884901895.
    return static_cast<std::int64_t>(std::uint64_t{ownerID} << 32 | spawnID);
}

void BaseSpawnable::SetIDs(const std::shared_ptr<Player>& owner, std::uint16_t spawnID, std::uint16_t weaponIndex) {
    // The ids are set once. A later change of owner goes through OnOwnerChanged, which replaces
    // the player and keeps the id.
    if (player) {
        Log::Error(fmt::format("Cannot SetIDs, player is already set with id {}", player->ID));
        return;
    }
    player = owner;
    kart = owner->Kart();
    weapon = WeaponManager::Instance()->GetWeaponWithID(weaponIndex);
    itemId = GetItemId(owner->ID, spawnID);
    if (!itemIds.insert(itemId).second)
        Log::Error("THIS ITEM ID IS ALREADY USED BY OTHER ITEM! Room: " + GameHelper::Instance()->GetRoom()->Name);

    // Captured as a Ref, so that OnOwnerChanged can test whether the item is still there when it
    // is called.
    const Ref<BaseSpawnable> self = this;
    owner->RegisterItem(
        itemId, object, IsTrackedByOwner(), SendsUdpData(),
        [self](std::span<const std::uint8_t> bytes, int offset) { self->OnDataReceived(bytes, offset); },
        [self] { return self->GetSendData(); }, UpdateInterval);
    // The entry is made by RegisterItem, so this must follow it.
    owner->PlayerItems.at(itemId).OnOwnerChanged = [self](const Player& heir) {
        if (self)
            self->player = GameHelper::Instance()->GetRoom()->GetPlayer(heir.ID);
    };
    // Comes last, since it needs the kart, the weapon and the player set above.
    OnSpawn();
}

void BaseSpawnable::OnSpawn() {
    interpolation = Get<InterpolateData>();
    interpolator = InChildren<MyInterpolateController>();
    // Off until RecordInterpolation has stored a first pair of poses, as there is nothing to blend
    // between before that.
    if (interpolator)
        interpolator->interpolate = false;
    if (const Ref<WeaponFlourish> flourish = InChildren<WeaponFlourish>())
        flourish->ShowOn(*kart);
    PlayAccent();
    // Only the owner's device announces the item; copies that spawn elsewhere must not announce it
    // again.
    if (IsOwner())
        WeaponManager::Instance()->SendSpawn(*this);
    GameHelper::Instance()->rpcHelper.Hook(this, &BaseSpawnable::ItemDestroyed, WeaponCalls::itemDestroyed);
}

void BaseSpawnable::OnDestroy() {
    // What a reset removes is released after it, and the next race's items get the same ids.
    if (itemIds.contains(itemId))
        DestroyedItems.insert(itemId);
    // The helper may already be gone when the item is destroyed.
    if (const Ref<GameHelper>& game = GameHelper::Instance())
        game->rpcHelper.UnHook(this, &BaseSpawnable::ItemDestroyed, WeaponCalls::itemDestroyed);
}

void BaseSpawnable::ItemDestroyed(const std::vector<PackedValue>& arguments) {
    std::int64_t id = 0;
    // Every hooked item hears every such call, so it compares the id with its own. The insert
    // fails for an id that is already known as destroyed, and then nothing is removed a second
    // time.
    if (WeaponCalls::Read(WeaponCalls::itemDestroyed, arguments, id) && id == itemId &&
        DestroyedItems.insert(id).second) {
        Log::Info(fmt::format("Remote item destroy {}", id));
        Remove();
    }
}

void BaseSpawnable::Remove() {
    // Several paths lead here, such as a reset, a remote call and Shatter, so a repeated call must
    // do nothing.
    if (IsDestroyed())
        return;
    // Detached before the object is destroyed, so that the trail can outlast it.
    if (const Ref<DetachAndDestroy> trail = InChildren<DetachAndDestroy>())
        trail->Detach();
    object->Destroy();
}

void BaseSpawnable::Shatter() {
    if (ParticleManager::Instance())
        ParticleManager::Instance()->CreateItemDestroyEffect(transform->Position() + Vec3::up);
    Remove();
}

bool BaseSpawnable::IsOwner() const {
    // Follows the current player, so after a change of owner the heir's device answers true.
    return player && player->IsLocal();
}

const std::string& BaseSpawnable::weaponIdString() const {
    return weapon->weaponID;
}

void BaseSpawnable::ActivatePhase2() {
    itemPhase = 1;
    Log::Info("activate phase 2");
}

void BaseSpawnable::OnFixedStep() {
    // Items with UpdateLocally are computed on every device that has them, the tracked ones
    // otherwise on their owner's alone. Copies of those are moved in OnLateFrame instead.
    if (!player || IsDestroyed() || !(UpdateLocally() || (IsTrackedByOwner() && IsOwner())))
        return;
    // The pose must be read before the step, as it is the start of the blend that
    // RecordInterpolation stores.
    const Vec3 position = transform->Position();
    const Quat rotation = transform->Rotation();
    UpdateFixedLogic();
    if (interpolation)
        RecordInterpolation(position, rotation);
}

// From its first step on this device: until then it is a copy, which moves once a frame anyway.
void BaseSpawnable::RecordInterpolation(Vec3 fromPosition, Quat fromRotation) {
    interpolation->interpolatePositionFrom = fromPosition;
    interpolation->interpolateRotationFrom = fromRotation;
    interpolation->interpolatePositionTo = transform->Position();
    interpolation->interpolateRotationTo = transform->Rotation();
    interpolator->interpolate = true;
}

void BaseSpawnable::OnLateFrame() {
    if (!player)
        return;
    // At 60 frames a second a copy covers a twelfth of the remaining way and a quarter of the
    // remaining turn in each frame, so it slows as it draws near.
    if (IsTrackedByOwner() && !UpdateLocally() && !IsOwner())
        UpdateMultiplayer(followSpeed * Time::Delta(), followTurnSpeed * Time::Delta());
    if (IsCollidingWithKart)
        SetVisible(false);
}

Bytes BaseSpawnable::GetSendData() const {
    // The cast keeps the lowest 16 bits of the id, which are the spawn number that GetItemId put
    // there.
    const auto spawnID = static_cast<std::uint16_t>(itemId);
    // Server time, because receivers order the states by it and compare it with their own reading
    // of that clock.
    const double now = GameHelper::Instance()->ServerTimeTcp();
    return WeaponState{spawnID, weapon->ID, transform->Position(), transform->Rotation(), now}.Write();
}

void BaseSpawnable::OnDataReceived(std::span<const std::uint8_t> bytes, int offset) {
    if (IgnoreData())
        return;
    if (const std::optional<WeaponState> state = WeaponState::Read(bytes, offset))
        ApplyState(*state);
}

void BaseSpawnable::ApplyState(const WeaponState& state) {
    // States may arrive late or twice; one that isn't newer than the last would pull the item
    // back.
    if (state.time <= latest.time) {
        Log::Info(fmt::format("Old data for item {}", itemId));
        return;
    }
    if (state.time > GameHelper::Instance()->ServerTimeTcp() + mostSecondsAhead) {
        Log::Error(fmt::format("Data from the future for item {}", itemId));
        return;
    }
    // Must be worked out before latest is replaced, as it needs the old time. A state 1.2 seconds
    // after the last one jumps, one 0.07 seconds after it glides. Items computed here jump as
    // well, because OnLateFrame doesn't glide them.
    const bool jumps = state.time - latest.time >= longestGlide || UpdateLocally();
    latest = state;
    if (jumps)
        UpdateMultiplayer(1, 1);
    // A new state shows an item again that was hidden while it touched a kart.
    if (!IsCollidingWithKart)
        SetVisible(true);
}

void BaseSpawnable::UpdateMultiplayer(float positionWeight, float rotationWeight) {
    // A weight of 1 lands exactly on the latest state, and a smaller one covers that share of the
    // way.
    transform->SetPose(Lerp(transform->Position(), latest.position, positionWeight),
                       Slerp(transform->Rotation(), latest.rotation, rotationWeight));
}

void BaseSpawnable::SetVisible(bool show) {
    // Stores the new value and compares the old one in a single step. OnLateFrame may ask every
    // frame, so an unchanged value must not walk through the children or write to the log.
    if (std::exchange(visible, show) == show)
        return;
    for (const Ref<MeshRenderer>& renderer : object->AllInChildren<MeshRenderer>())
        renderer->SetEnabled(show);
    for (const Ref<Particles>& particles : object->AllInChildren<Particles>())
        show ? particles->Play() : particles->Stop();
    Log::Info(fmt::format("Set item {} visible: {}", itemId, show ? "True" : "False"));
}

void BaseSpawnable::PlayForOwner(std::string_view soundID) const {
    if (player->IsMe)
        SoundManager::PlaySound2D(soundID);
}

void BaseSpawnable::PlayAccent() const {
    if (!weapon->accentSound.empty())
        PlayForOwner(weapon->accentSound);
}

void BaseSpawnable::SendDamage(std::vector<std::uint32_t> hitPlayers, bool staysAlive) const {
    // The last field is staysAlive turned round: true there means that the item doesn't survive
    // the hit.
    WeaponManager::Instance()->SendDamageToAll(
        {player->ID, itemId, weaponIdString(), std::move(hitPlayers), transform->Position(), !staysAlive});
}

void BaseSpawnable::ClearItemsAround(float radius) const {
    // The item itself goes along with the position and radius, and so does whether this device
    // owns it.
    WeaponManager::Instance()->ClearItemsRadius(*this, transform->Position(), radius, IsOwner());
}

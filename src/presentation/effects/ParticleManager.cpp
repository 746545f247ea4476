/*
 * Plays the one-shot effects of a race from pools of copies, one pool for each template. Most
 * Create methods pick a template and go through Show, which takes a copy from the pool, hangs it
 * under a parent and notes when it ends. OnFrame puts the copy back once the manager's clock has
 * passed that moment. Kart hits and destroyed items bypass the pools and reuse one particle system
 * each. Explosions also arrive as remote calls, whose arguments are checked before they reach the
 * same methods.
 */
#include "presentation/effects/ParticleManager.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/environment/LightningScript.h"
#include "race/core/LapCheck.h"

namespace {

constexpr float usualSeconds = 2;
constexpr float confettiSeconds = 6;
constexpr float boostPadSpeed = 1.6f;
// Hooking and unhooking must use the same name, and CreatePlayerExplosion sends under the second
// one, so both sides of a game have to agree on it.
const std::string explosionCall = "CreateExplosion";
const std::string playerExplosionCall = "CreatePlayerExplosion";

/// How both remote calls end: three floats and a weapon's id.
struct RemoteExplosion {
    // A world position in the first call, but an offset from the player's kart in the second.
    Vec3 place;
    std::string weaponID;
};

// Skips `first` leading arguments, which the caller reads itself, and wants exactly four after
// them. With first = 1 the list must hold five: the player's id at 0, the floats at 1 to 3 and the
// weapon's id at 4. A wrong count or type gives an empty result, never a half-filled one.
std::optional<RemoteExplosion> ReadExplosion(const PackedList& arguments, std::size_t first) {
    if (arguments.size() != first + 4 || !arguments.back().As<std::string>())
        return {};
    RemoteExplosion explosion{{}, *arguments.back().As<std::string>()};
    for (int axis = 0; axis < 3; ++axis) {
        const float* value = arguments[first + axis].As<float>();
        // A NaN or an infinity has the right type but would end up in an object's position, so it
        // rejects the whole call.
        if (!value || !std::isfinite(*value))
            return {};
        explosion.place[axis] = *value;
    }
    return explosion;
}

void LogDropped(std::string_view call) {
    Log::Warning(fmt::format("Dropping a call of {} with wrong arguments", call));
}

} // namespace

void ParticleManager::Describe(Description<ParticleManager>& d) {
    d.Field("smokeParticles", &ParticleManager::smokeParticles);
    d.Field("grassParticles", &ParticleManager::grassParticles);
    d.Field("sandParticles", &ParticleManager::sandParticles);
    d.Field("waterParticles", &ParticleManager::waterParticles);
    // CreateItemDestroyEffect uses this one without checking that it is set.
    d.Field("itemDestroyParticles", &ParticleManager::itemDestroyParticles, Mark::Required);
    d.Field("hitParticles", &ParticleManager::hitParticles);
    d.Field("hazardHitParticles", &ParticleManager::hazardHitParticles);
    d.Field("defaultExplosion", &ParticleManager::defaultExplosion);
    d.Field("soapExplosion", &ParticleManager::soapExplosion);
    d.Field("hornEffect", &ParticleManager::hornEffect);
    d.Field("empHitEffect", &ParticleManager::empHitEffect);
    d.Field("empShootEffect", &ParticleManager::empShootEffect);
    d.Field("overchargeEffect", &ParticleManager::overchargeEffect);
    d.Field("lightningRod", &ParticleManager::lightningRod);
    d.Field("kartHitEffect", &ParticleManager::kartHitEffect);
    d.Field("chargeEffect", &ParticleManager::chargeEffect);
    d.Field("bigRocketExplosion", &ParticleManager::bigRocketExplosion);
    d.Field("hazardHitEffect", &ParticleManager::hazardHitEffect);
    d.Field("boxExplosion", &ParticleManager::boxExplosion);
    d.Field("snowmanImpact", &ParticleManager::snowmanImpact);
    d.Field("finishConfetti", &ParticleManager::finishConfetti);
    d.Field("boostPadMaterial", &ParticleManager::boostPadMaterial);
    d.Field("initialPoolSize", &ParticleManager::initialPoolSize);
}

void ParticleManager::OnCreate() {
    instance = this;
    // Without a GameHelper there is nobody to hear from, and local effects work all the same.
    if (const Ref<GameHelper>& game = GameHelper::Instance()) {
        game->rpcHelper.Hook(this, &ParticleManager::OnRemoteExplosion, explosionCall);
        game->rpcHelper.Hook(this, &ParticleManager::OnRemotePlayerExplosion, playerExplosionCall);
    }
    LapCheck::OnPlayerFinished.Add(this, &ParticleManager::CelebrateFinish);
    // Warms the pools: with the usual size of 3, the 14 templates give 42 inactive copies. A pool
    // that runs out later grows by a copy at a time in GetInstance.
    for (const Ref<SceneObject>& original :
         {defaultExplosion, soapExplosion, hornEffect, empHitEffect, empShootEffect, overchargeEffect, lightningRod,
          kartHitEffect, chargeEffect, bigRocketExplosion, hazardHitEffect, boxExplosion, snowmanImpact,
          finishConfetti})
        for (int i = 0; i < initialPoolSize; ++i)
            PutAway(SceneObject::Create(original), original);
}

void ParticleManager::OnDestroy() {
    if (const Ref<GameHelper>& game = GameHelper::Instance()) {
        game->rpcHelper.UnHook(this, &ParticleManager::OnRemoteExplosion, explosionCall);
        game->rpcHelper.UnHook(this, &ParticleManager::OnRemotePlayerExplosion, playerExplosionCall);
    }
}

void ParticleManager::OnFrame() {
    timer += Time::Delta();
    boostPadOffset -= Time::Delta() * boostPadSpeed;
    if (boostPadMaterial)
        boostPadMaterial->Set("_Offset", boostPadOffset);

    // Runs backwards because erasing moves the later entries down, and those have been looked at
    // already. The test `i-- > 0` also ends the loop properly for an unsigned index and an empty
    // list.
    for (std::size_t i = explosionInstances.size(); i-- > 0;) {
        const ExplosionInstance& explosion = *explosionInstances[i];
        if (explosion.lifeTime >= timer)
            continue;
        // An effect can be destroyed along with the kart it hangs under. Then there is nothing to
        // put back, but its entry must still go.
        if (explosion.effectObject && !explosion.effectObject->IsDestroyed())
            PutAway(explosion.effectObject, explosion.original);
        explosionInstances.erase(explosionInstances.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

// Finds the pool by comparing templates and adds an empty one for a template it has not met.
// Adding a pool can move the others in memory, so use the returned reference before the next call
// and do not keep it.
std::vector<Ref<SceneObject>>& ParticleManager::FreeCopiesOf(const Ref<SceneObject>& original) {
    for (Pool& pool : particlePool)
        if (pool.original == original)
            return pool.free;
    return particlePool.emplace_back(Pool{original, {}}).free;
}

// Ends the use of a copy. One without a template is only switched off, as there is no pool to take
// it back.
void ParticleManager::PutAway(const Ref<SceneObject>& effect, const Ref<SceneObject>& original) {
    effect->SetActive(false);
    if (!original)
        return;
    // Left under a kart, it would travel and vanish with that kart when it is next used without a parent.
    effect->SetParent(object, Keep::Local);
    FreeCopiesOf(original).push_back(effect);
}

Ref<SceneObject> ParticleManager::GetInstance(const Ref<SceneObject>& original) {
    std::vector<Ref<SceneObject>>& free = FreeCopiesOf(original);
    // Copies in the pool can have been destroyed from outside since they were put away, so they
    // are weeded out before one is picked.
    std::erase_if(free, [](const Ref<SceneObject>& copy) { return !copy || copy->IsDestroyed(); });
    if (free.empty())
        free.push_back(SceneObject::Create(original, object));

    Ref<SceneObject> effect = std::move(free.back());
    free.pop_back();
    effect->SetActive(true);
    return effect;
}

// The `lifeTime` passed in is a duration, but the field of that name holds the moment of the end
// on the manager's clock. Started at 12.5 for 2 seconds, an effect stores 14.5 and is put away in
// the first frame in which the timer is greater than that.
std::shared_ptr<ParticleManager::ExplosionInstance>
ParticleManager::AddExplosionInstance(const Ref<SceneObject>& effect, const Ref<SceneObject>& original,
                                      float lifeTime) {
    return explosionInstances.emplace_back(
        std::make_shared<ExplosionInstance>(original, effect, timer, timer + lifeTime));
}

// Common path of the pooled effects. Without a parent the copy goes to the top of the scene, where
// its local position is its world position. The position is set after the parent, since it counts
// in that parent's space, and it replaces whatever the last use left behind.
std::shared_ptr<ParticleManager::ExplosionInstance> ParticleManager::Show(const Ref<SceneObject>& original,
                                                                          const Ref<Transform>& parent,
                                                                          Vec3 localPosition, float lifeTime) {
    const Ref<SceneObject> effect = GetInstance(original);
    effect->SetParent(parent ? parent->object : nullptr, Keep::Local);
    effect->transform->SetLocalPosition(localPosition);
    return AddExplosionInstance(effect, original, lifeTime);
}

// For callers that know the world position: it is converted into the parent's space, which Show
// expects.
void ParticleManager::ShowAt(const Ref<SceneObject>& original, const Ref<Transform>& parent, Vec3 position) {
    Show(original, parent, parent ? parent->ToLocal(position) : position, usualSeconds);
}

void ParticleManager::CreateExplosion(Vec3 position, std::string_view weaponID, const Ref<Transform>& parent) {
    if (weaponID == "MINE" || weaponID == "MINEX3") {
        ShowAt(soapExplosion, parent, position);
    } else if (weaponID == "HORN") {
        ShowAt(hornEffect, parent, position);
    } else if (weaponID == "EMP") {
        ShowAt(empShootEffect, parent, position);
    } else if (weaponID == "EMP_HIT") {
        ShowAt(empHitEffect, parent, position);
    } else if (weaponID == "BIG_ROCKET") {
        // Only this branch and the default one shake the camera. The big rocket also ignores the
        // parent, so its effect stays where it went off, and it runs for 6 seconds instead of the
        // usual 2.
        ShakeOnExplosion.Raise(position);
        Show(bigRocketExplosion, {}, position, 6);
    } else {
        ShakeOnExplosion.Raise(position);
        Log::Info("DEFAULT EXPLOSION");
        ShowAt(defaultExplosion, parent, position);
    }
}

// The offset is added to the kart's position along the world's axes, without the kart's rotation.
// The offset is what gets sent, not the resulting place, so each receiver puts the explosion at
// the kart where it sees it. If the kart is missing here, nothing is shown, but the call still
// goes out.
void ParticleManager::CreatePlayerExplosion(const Player& player, Vec3 offset, std::string_view weaponID,
                                            bool sendRPC) {
    if (const Ref<SceneObject> kart = player.Kart())
        CreateExplosion(kart->transform->Position() + offset, weaponID);
    if (sendRPC)
        GameHelper::Instance()->Send(RPCHelper::CreateRPC(
            playerExplosionCall, {player.ID, offset.x, offset.y, offset.z, std::string(weaponID)}));
}

void ParticleManager::CelebrateFinish(Ref<LapCheck> kart) {
    // Show takes a local position, so the zero vector puts the confetti at the kart's own origin.
    if (kart->IsOnPodium())
        Show(finishConfetti, kart->transform, {}, confettiSeconds);
}

void ParticleManager::OnRemoteExplosion(const PackedList& arguments) {
    if (const std::optional<RemoteExplosion> explosion = ReadExplosion(arguments, 0))
        CreateExplosion(explosion->place, explosion->weaponID);
    else
        LogDropped(explosionCall);
}

void ParticleManager::OnRemotePlayerExplosion(const PackedList& arguments) {
    const std::optional<RemoteExplosion> explosion = ReadExplosion(arguments, 1);
    // The id is read only after ReadExplosion has succeeded, which guarantees that the list is not
    // empty. An id of the wrong type counts as wrong arguments too.
    const std::uint32_t* id = explosion ? arguments.front().As<std::uint32_t>() : nullptr;
    if (!id)
        LogDropped(playerExplosionCall);
    else if (const std::shared_ptr<Player> player = GameHelper::Instance()->GetRoom()->GetPlayer(*id, true))
        CreatePlayerExplosion(*player, explosion->place, explosion->weaponID, false);
    else
        Log::Error(fmt::format("Player not found for explosion: {}", *id));
}

// Takes the system by reference, so that one created here stays in the caller's field for the next
// hit. That happens on first use if none was set, and again after the system was destroyed, for
// instance together with the kart it hung under.
void ParticleManager::PlayHit(Ref<Particles>& system, const Ref<SceneObject>& original, const Ref<Transform>& parent,
                              Vec3 position) {
    if (!system || system->IsDestroyed())
        system = SceneObject::Create(original)->Get<Particles>();
    system->object->SetParent(parent ? parent->object : nullptr, Keep::World);
    system->transform->SetPosition(position);
    // Clearing removes what is left of the last hit, which would otherwise show up at the new
    // place.
    system->Stop();
    system->Clear();
    system->Play();
}

void ParticleManager::CreateKartCollisionEffect(const Ref<Transform>& parent, Vec3 position) {
    PlayHit(hitParticles, kartHitEffect, parent, position);
}

void ParticleManager::CreateKartHazardHitEffect(const Ref<Transform>& parent, Vec3 position) {
    PlayHit(hazardHitParticles, hazardHitEffect, parent, position);
}

void ParticleManager::CreateItemDestroyEffect(Vec3 position) {
    itemDestroyParticles->transform->SetPosition(position);
    itemDestroyParticles->Emit(Random::looks.Int(5, 10));
}

// Shows the rod for half a second, one unit above the parent, and aims it one unit above the
// target's origin. The copy may come from the pool and still carry its previous target, so both
// fields are set on each use.
void ParticleManager::CreateLightningRod(const Ref<Transform>& parent, const Ref<Transform>& target) {
    LightningScript& bolt =
        *Show(lightningRod, parent, Vec3::up, 0.5f)->effectObject->InChildren<LightningScript>(Inactive::Include);
    bolt.target = target->object;
    bolt.targetOffset = Vec3::up;
}

void ParticleManager::CreateSnowmanImpact(const Ref<Transform>& parent, Vec3 position) {
    ShowAt(snowmanImpact, parent, position);
}

void ParticleManager::CreateBoxExplosion(const Ref<Transform>& parent, Vec3 localPosition) {
    Show(boxExplosion, parent, localPosition, usualSeconds);
}

void ParticleManager::CreateChargeEffect(const Ref<Transform>& parent, Vec3 localPosition) {
    Show(chargeEffect, parent, localPosition, usualSeconds);
}

// Returns the entry so that the caller can end the effect before `length` is over, through
// RemoveExplosionInstance.
std::shared_ptr<ParticleManager::ExplosionInstance>
ParticleManager::CreateOverChargeEffect(const Ref<Transform>& parent, Vec3 localPosition, float length) {
    return Show(overchargeEffect, parent, localPosition, length);
}

/*
 * Takes a hit through stages on this device. Sound, emotes and the blast come first; a recent stun
 * or invincibility may then end it, before OnTakeDamage is raised. After that, battery charge may
 * pay for the hit, and only an unpaid one animates the kart, clears its boosts and, unless it is
 * an EMP, stuns it. The pair takingDamage and DamageTimer carries the stun over to
 * ManualFixedUpdate, which damps the velocity step by step until the stun's length has passed.
 */
#include "weapons/core/DamageController.h"

#include "engine/base/Log.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/PartHelper.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"
#include "net/room/Player.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/emotes/VanityActionManager.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/sound/HapticsManager.h"
#include "presentation/sound/SoundManager.h"
#include "weapons/core/EMPDamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/drops/WeaponIds.h"

namespace {

using WeaponIds::emp, WeaponIds::horn;

// Compared with DamageTimer, which Stun sets back to zero. A mine 1 second after a stun shows its
// blast and does no more; one at 1.5 seconds counts in full. An EMP doesn't call Stun, so it opens
// no such window.
constexpr float secondsBetweenHits = 1.5f;
constexpr float speedKeptByHit = 0.5f;

/// Something on the track that the kart ran into.
bool IsHazard(std::string_view weaponID) {
    return weaponID == "MINECART" || weaponID == "AXE";
}

// A null player is ignored: the shooter may have left the room by the time the hit arrives.
void LetBotEmote(const Player* player, BotEmoteEvent event) {
    if (player && player->IsBot && VanityActionManager::Instance())
        VanityActionManager::Instance()->DoBotVanityAction(event, player->ID);
}

} // namespace

Event<std::uint32_t, std::uint32_t, std::string> DamageController::OnTakeDamage;

void DamageController::OnCreate() {
    kartPhysics = Get<KartPhysicsController>();
}

std::shared_ptr<Player> DamageController::GetPlayer() const {
    return kartPhysics->multiplayerCar->GetPlayer();
}

std::uint32_t DamageController::GetPlayerID() const {
    return GetPlayer()->ID;
}

void DamageController::ReceiveDamageThisClient(std::uint32_t shooterID, std::string weaponID) {
    Log::Info("receive damage local, applying effects");
    const bool isOwnKart = kartPhysics->physicsSettings->IsOwnKart();
    if (isOwnKart)
        SoundManager::PlaySound2D("EXPLOSION");
    const std::shared_ptr<Player> shooter = GameHelper::Instance()->GetRoom()->GetPlayer(shooterID, false);
    LetBotEmote(GetPlayer().get(), BotEmoteEvent::GetHitByOther);
    LetBotEmote(shooter.get(), BotEmoteEvent::HitOther);
    PlayHitEffect(shooter.get(), weaponID);

    // An EMP skips the timer check and so can land on a kart that is still stunned; invincibility
    // stops it like any other weapon.
    const bool stuns = weaponID != emp;
    if ((stuns && DamageTimer < secondsBetweenHits) || Get<WeaponController>()->HasInvincibility())
        return;
    OnTakeDamage.Raise(shooterID, GetPlayerID(), weaponID);
    if (isOwnKart)
        HapticsManager::PlayHaptic(ZestHapticType::Hazard);

    // Comes after OnTakeDamage, so listeners also hear of hits that the battery pays for. A kart
    // that pays keeps its boosts and speed and shows no spin or flip.
    const PartEffects& parts = kartPhysics->physicsSettings->Parts();
    if (parts.LoseEnergyInsteadOfStun && PayWithCharge(*parts.LoseEnergyInsteadOfStun))
        return;
    React(weaponID);
    Get<KartBoostController>()->ClearBoosts();
    // A kart whose charge was too low to pay loses half its speed, whatever its StunSetSpeedOnHit
    // says. Other karts use that value if they have one, and half if not.
    if (stuns)
        Stun(parts.LoseEnergyInsteadOfStun ? speedKeptByHit : parts.StunSetSpeedOnHit.value_or(speedKeptByHit));
}

// The shooter may be hit by its own EMP or horn, and the effect is then tied to its kart. A horn
// that hits somebody else draws lightning between the two karts where they are seen, and nothing
// if the shooter or their kart is gone.
void DamageController::PlayHitEffect(const Player* shooter, std::string_view weaponID) const {
    const Ref<ParticleManager> particles = ParticleManager::Instance();
    if (!particles)
        return;
    const Vec3 position = transform->Position();
    const bool isShooter = shooter && shooter->ID == GetPlayerID();
    if (weaponID == WeaponIds::bigRocket)
        Log::Info("do nothing"); // It shows its own blast.
    else if (IsHazard(weaponID))
        Log::Info("Minecart hit!");
    else if (weaponID == emp)
        particles->CreateExplosion(position, isShooter ? emp : "EMP_HIT", transform);
    else if (weaponID != horn)
        particles->CreateExplosion(position, weaponID);
    else if (isShooter)
        particles->CreateExplosion(position, horn, transform);
    else if (shooter && shooter->Kart())
        particles->CreateLightningRod(MyInterpolateController::DrawnPlace(*shooter->Kart()),
                                      MyInterpolateController::DrawnPlace(*object));
}

void DamageController::React(std::string_view weaponID) {
    // News of a hit may come when the kart's driver has just left, or stands on the podium.
    if (!object->ActiveInHierarchy())
        return;
    const Ref<KartVisualController> visuals = InChildren<KartVisualController>();
    if (weaponID == emp) {
        kartPhysics->AddSpeedPenalty(object->Add<EMPDamageController>());
    } else if (weaponID == WeaponIds::mine || weaponID == WeaponIds::tripleMine || weaponID == horn) {
        visuals->SpinAnimation();
    } else if (IsHazard(weaponID)) {
        visuals->SpinAnimation();
        if (const Ref<ParticleManager> particles = ParticleManager::Instance())
            particles->CreateKartHazardHitEffect(transform, transform->Position() + Vec3::up * 0.55f);
    } else {
        visuals->FlipAnimation();
        InChildren<KartEffectsController>()->PlayDamageTrail(0.6f);
    }
}

// Cuts the velocity once; the damping in ManualFixedUpdate comes on top. Resetting the timer
// starts both the recovery and the pause between hits.
void DamageController::Stun(float speedKept) {
    kartPhysics->velocity *= speedKept;
    takingDamage = true;
    DamageTimer = 0;
}

// The share is a fraction of a full battery, not of what is left: with a share of 0.25 and a
// maxCharge of 80 it takes 20. Too little charge leaves the battery untouched and returns false,
// so the hit goes on.
bool DamageController::PayWithCharge(float share) {
    const Ref<KartBatteryController> battery = Get<KartBatteryController>();
    if (battery->GetChargePercent() < share)
        return false;
    battery->RemoveCharge(share * battery->maxCharge);
    return true;
}

void DamageController::ManualFixedUpdate() {
    // Runs outside a stun too, because the pause between hits is measured with it.
    DamageTimer += Time::FixedStep();
    if (!takingDamage)
        return;
    const PartEffects& parts = kartPhysics->physicsSettings->Parts();
    // The factor climbs towards 1 and is applied anew at each step, so its effect compounds. With
    // a StunRecoverySpeed of 0.8 and a StunLength of 1, it is 0.9 after half a second.
    kartPhysics->velocity *= Lerp(parts.StunRecoverySpeed, 1.0f, DamageTimer / parts.StunLength);
    takingDamage = DamageTimer < parts.StunLength;
}

/*
 * Drives one kart's engine revs and tyre squeal from its physics. OnStart gathers the kart's
 * components and subscribes to its drift events. ManualLateUpdate then refreshes the volume by
 * distance, turns the effort from AdvanceEffort into a target RPM and eases the EngineSound
 * towards it. The drift handlers set the squeal between those updates and share volumeMultiplier
 * with them.
 */
#include "presentation/sound/KartSoundController.h"

#include "core/FrameDistributor.h"
#include "engine/audio/AudioSource.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/sound/EngineSound.h"
#include "presentation/sound/SoundManager.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/ui/StartBoostController.h"

namespace {

/// The player's kart, or the ghost that is being watched.
Ref<Transform> FindListenersKart() {
    if (MultiplayerCar::localPlayer)
        return MultiplayerCar::localPlayer->transform;
    const Ref<GhostPlayer> ghost = Scenes::FindFirst<GhostPlayer>();
    return ghost ? ghost->object->Root()->transform : nullptr;
}

} // namespace

void KartSoundController::Describe(Description<KartSoundController>& d) {
    d.Field("minRPM", &KartSoundController::minRPM);
    d.Field("maxRPM", &KartSoundController::maxRPM);
    d.Field("offsetIntensity", &KartSoundController::offsetIntensity);
    d.Field("offsetSpeed", &KartSoundController::offsetSpeed);
    d.Field("updateInterval", &KartSoundController::updateInterval);
    d.Field("driftSource", &KartSoundController::driftSource);
}

void KartSoundController::OnStart() {
    // Karts that start one after the other get consecutive offsets, so with an interval of 2
    // neighbours skip different frames.
    updateDistribution = updateDistCounter++;
    engineSound = InChildren<EngineSound>();
    kartPhysics = InParents<KartPhysicsController>();
    physicsSettings = InParents<KartPhysicsSettings>();
    drift = InParents<DriftController>();
    boosts = InParents<KartBoostController>();
    multiplayerCar = InParents<MultiplayerCar>();
    // Looked up once. If it is null, UpdateVolumeBasedOnDistance measures from the kart itself,
    // which gives distance 0.
    playerKart = FindListenersKart();
    drift->OnDriftStay.Add(this, &KartSoundController::OnDriftStay);
    drift->OnDriftEnd.Add(this, &KartSoundController::OnDriftEnd);
}

// The squeal would otherwise keep the last volume that OnDriftStay gave it.
void KartSoundController::OnDisable() {
    if (driftSource)
        driftSource->volume = 0;
}

void KartSoundController::ManualLateUpdate() {
    if (!engineSound || (updateDistribution + FrameDistributor::GetFrameNumber()) % std::max(updateInterval, 2) == 0)
        return;
    // Comes first, because the engine below and OnDriftStay both use the volumeMultiplier it sets.
    UpdateVolumeBasedOnDistance();
    engineSound->volumeMultiplier = volumeMultiplier;

    float target = Lerp(minRPM, maxRPM, AdvanceEffort());
    if (IsPlayers())
        target *= 1 + 3 * StartBoostController::rpmMultiplier;
    // Revs climb fast and sink slowly: at 60 frames a second one update closes 45/60, or 75%, of
    // the gap upwards, but only 7/60, about 12%, downwards.
    const float eagerness = target > engineSound->currentRPM ? 45 : 7;
    engineSound->currentRPM = Lerp(engineSound->currentRPM, target, Time::Delta() * eagerness);
}

void KartSoundController::UpdateVolumeBasedOnDistance() {
    const Vec3 ear = (playerKart ? playerKart : transform)->Position();
    // Another's kart 50 metres away gets 0.5 * 0.5, a quarter of the sound volume.
    volumeMultiplier = SoundManager::GetVolumeWithDistance(transform->Position(), ear) * (IsPlayers() ? 1 : 0.5f);
}

// Moves timers and the slow rise along, so call it just once per update. Top speed alone gives 1 /
// 1.5, about 0.67, which leaves room for the additions below.
float KartSoundController::AdvanceEffort() {
    float t = kartPhysics->GetVelocityMagnitude() / (physicsSettings->GetMaxSpeed() * 1.5f);
    if (t > 0.3f && !drift->IsDrifting() && !boosts->IsBoosting())
        baseIncrease += Time::Delta() * 0.02f;
    if (drift->IsDrifting())
        t = t * 1.2f + std::abs(kartPhysics->GetSidewaysSpeed()) * 0.15f;
    // The floor of 0.6 makes a boost from standstill sound strong at once: 0.6 * 1.4 = 0.84.
    if (boosts->IsBoosting())
        t = Clamp(t, 0.6f, 1.0f) * 1.4f;
    // Follows the boost, so a boosted 1.4 is first cut to 1 and ends at 1.3 in the air.
    if (!kartPhysics->IsGrounded())
        t = Clamp(t, 0.5f, 1.0f) * 1.3f;
    offsetTimer += Time::Delta() * offsetSpeed;
    t += std::sin(offsetTimer) * offsetIntensity + baseIncrease;

    // With a peak of 0.8, an effort of 0.64 clears both values. The returned t still holds the old
    // rise; the next call starts without it.
    highestT = std::max(highestT, t);
    if (t < highestT - 0.15f)
        highestT = baseIncrease = 0;
    return t;
}

bool KartSoundController::IsPlayers() const {
    return multiplayerCar && multiplayerCar->IsMe();
}

void KartSoundController::OnDriftStay(float) {
    driftSource->volume = volumeMultiplier * 0.8f;
}

void KartSoundController::OnDriftEnd(bool) {
    driftSource->volume = 0;
}

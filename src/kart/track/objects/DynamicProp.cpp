/*
 * Pushes and spins a prop when a collider tagged as a player enters its trigger. Any such collider
 * moves the prop and hides its shadow, but the sound and the OnHit event need a kart for which
 * IsMe holds. With destroyOnRaceFinish set, the prop removes itself when the results load.
 */
#include "kart/track/objects/DynamicProp.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/sound/SoundManager.h"
#include "race/results/ResultsController.h"

void DynamicProp::Describe(Description<DynamicProp>& d) {
    d.Field("bumpForce", &DynamicProp::bumpForce);
    d.Field("flipForce", &DynamicProp::flipForce);
    d.Field("dynamicPropType", &DynamicProp::dynamicPropType);
    d.Field("destroyOnRaceFinish", &DynamicProp::destroyOnRaceFinish);
    d.Field("randomPitchMin", &DynamicProp::randomPitchMin);
    d.Field("randomPitchMax", &DynamicProp::randomPitchMax);
    d.Field("audioSource", &DynamicProp::audioSource);
    d.Field("rb", &DynamicProp::rb);
    d.Field("shadow", &DynamicProp::shadow);
}

void DynamicProp::OnCreate() {
    if (!rb)
        rb = Get<Body>();
    if (!audioSource)
        audioSource = Get<AudioSource>();
    // Kept because PlaySound overwrites the source's pitch, and a play without random pitch has to
    // restore it.
    if (audioSource)
        originalPitch = audioSource->pitch;
    if (destroyOnRaceFinish)
        ResultsController::OnLoadResults.Add(this, &DynamicProp::DestroyProp);
}

void DynamicProp::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter || other->object->tag != "Player")
        return;
    // Points from the collider to the prop with length 1, so the push doesn't depend on how far
    // apart their centres are.
    const Vec3 away = Normalise(transform->Position() - other->transform->Position());
    // With the default bumpForce of 5, this is 10 outward and 2.5 upward.
    rb->AddForce((away * 2 + Vec3::up * 0.5f) * bumpForce);
    rb->AddTorque(-away * flipForce);
    HideShadow();
    if (dynamicPropType == DynamicPropType::Snowman && ParticleManager::Instance())
        ParticleManager::Instance()->CreateSnowmanImpact(transform, transform->Position());

    if (const Ref<MultiplayerCar> kart = other->InParents<MultiplayerCar>(); kart && kart->IsMe()) {
        PlaySound(true);
        // The exchange returns the former value, so the first hit raises the event and later ones
        // merely play the sound.
        if (!std::exchange(isHit, true))
            OnHit.Raise(dynamicPropType);
    }
}

void DynamicProp::PlaySound(bool randomizePitch) {
    if (!audioSource || !audioSource->clip) {
        Log::Error("cannot play sound ");
        return;
    }
    audioSource->pitch = randomizePitch ? Random::looks.Float(randomPitchMin, randomPitchMax) : originalPitch;
    audioSource->PlayOnce(audioSource->clip, SoundManager::GetVolume());
}

void DynamicProp::DestroyProp() {
    HideShadow();
    object->Destroy();
}

void DynamicProp::HideShadow() {
    if (shadow)
        shadow->SetActive(false);
}

/*
 * Plays a boost pad's glow particles for playTime seconds after a kart enters its trigger.
 * OnTrigger starts the countdown, and OnFrame stops the particles when it has run out.
 */
#include "kart/physics/BoostPadTrigger.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"

void BoostPadTrigger::Describe(Description<BoostPadTrigger>& d) {
    d.Field("boostPadGlowParticles", &BoostPadTrigger::boostPadGlowParticles);
    d.Field("playTime", &BoostPadTrigger::playTime);
}

void BoostPadTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    // Any kart counts, whoever drives it.
    if (phase != Phase::Enter || !other->InParents<KartPhysicsController>())
        return;
    Log::Info("Boostpad: player entered");
    if (boostPadGlowParticles) {
        boostPadGlowParticles->Play();
        // A kart that enters during the glow starts the countdown afresh. It is set only when
        // there are particles, which is why OnFrame can stop them without asking again.
        glowTimeLeft = playTime;
    }
}

void BoostPadTrigger::OnFrame() {
    if (!glowTimeLeft)
        return;
    *glowTimeLeft -= Time::Delta();
    if (*glowTimeLeft <= 0) {
        glowTimeLeft.reset();
        boostPadGlowParticles->Stop();
    }
}

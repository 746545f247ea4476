/*
 * Sets the environment gravity multiplier on the settings of a kart whose collider enters, and
 * puts it back to 1 when one leaves; both take effect at once, without easing.
 */
#include "kart/physics/GravityTrigger.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "kart/physics/KartPhysicsSettings.h"

void GravityTrigger::Describe(Description<GravityTrigger>& d) {
    d.Field("gravityMultiplier", &GravityTrigger::gravityMultiplier);
}

void GravityTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase == Phase::Stay)
        return;
    // Looked up anew at each crossing; both setters do nothing when it is null.
    settings = other->InParents<KartPhysicsSettings>();
    if (phase == Phase::Enter)
        LerpToMultiplier();
    else
        LerpToDefault();
}

void GravityTrigger::LerpToMultiplier() {
    if (settings)
        settings->EnvironmentGravityMultiplier = gravityMultiplier;
}

void GravityTrigger::LerpToDefault() {
    if (settings)
        settings->EnvironmentGravityMultiplier = 1;
}

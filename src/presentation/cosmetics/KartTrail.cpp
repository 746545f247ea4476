/*
 * Holds back the particles and trail renderers below it until the race starts. OnStart stops them
 * and subscribes EnableTrails to the start; without a race, or in one under way, it leaves them as
 * they are.
 */
#include "presentation/cosmetics/KartTrail.h"

#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/render/TrailRenderer.h"
#include "race/core/RaceController.h"

void KartTrail::Describe(Description<KartTrail>& d) {
    d.Field("garageYOffset", &KartTrail::garageYOffset);
}

void KartTrail::OnStart() {
    if (const Ref<RaceController>& race = RaceController::Instance(); race && !race->HasStarted()) {
        DisableTrails();
        // Pausing keeps the particles that are already out, so they are removed as well.
        for (const Ref<Particles>& particles : AllInChildren<Particles>())
            particles->Clear();
        RaceController::OnRaceStart.Add(this, &KartTrail::EnableTrails);
    }
}

// Also runs for a trail that never subscribed.
void KartTrail::OnDestroy() {
    RaceController::OnRaceStart.Remove(this, &KartTrail::EnableTrails);
}

void KartTrail::DisableTrails() {
    for (const Ref<Particles>& particles : AllInChildren<Particles>())
        particles->Pause();
    for (const Ref<TrailRenderer>& trail : AllInChildren<TrailRenderer>())
        trail->emitting = false;
}

void KartTrail::EnableTrails() {
    for (const Ref<Particles>& particles : AllInChildren<Particles>()) {
        particles->Clear();
        particles->Play();
    }
    for (const Ref<TrailRenderer>& trail : AllInChildren<TrailRenderer>()) {
        // Cleared before it emits again, or a line would run from the old place to the new.
        trail->Clear();
        trail->emitting = true;
    }
}

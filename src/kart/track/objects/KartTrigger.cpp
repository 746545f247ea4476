/*
 * Raises one event when a collider that belongs to a racer's LapCheck enters the trigger and,
 * after it, a second one if that kart is local; other phases raise nothing.
 */
#include "kart/track/objects/KartTrigger.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "race/core/LapCheck.h"

void KartTrigger::Describe(Description<KartTrigger>& d) {
    d.Field("OnKartEntered", &KartTrigger::OnKartEntered);
    d.Field("OnLocalKartEntered", &KartTrigger::OnLocalKartEntered);
}

void KartTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    const Ref<LapCheck> kart = phase == Phase::Enter ? other->InParents<LapCheck>() : nullptr;
    if (!kart || !kart->IsRacer())
        return;
    OnKartEntered.Raise();
    if (kart->IsLocal())
        OnLocalKartEntered.Raise();
}

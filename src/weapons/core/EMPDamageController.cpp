/*
 * Slows a kart by a multiplier that sinks at each fixed step, and ends with OnPenaltyEnd once the
 * time for the kart's race position is over. StartEffect must run first, as it reads the
 * configuration and finds the LapCheck that the steps need.
 */
#include "weapons/core/EMPDamageController.h"

#include "backend/data/Shared.h"
#include "core/JsonExtensions.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartExhaustController.h"
#include "race/core/LapCheck.h"

#include <algorithm>

void EMPDamageController::StartEffect(Ref<KartPhysicsController> kart) {
    ReadConfiguration();
    lapCheck = kart->Get<LapCheck>();
    speedMultiplier = instantMultiplier;
    ShowSparks(true);
}

void EMPDamageController::ReadConfiguration() {
    const Json* configuration = Shared::sharedData().Weapons.configurations.Find("EMP");
    instantMultiplier = JsonExtensions::GetValue(configuration, "instantMultiplier", instantMultiplier);
    maxMultiplier = JsonExtensions::GetValue(configuration, "maxMultiplier", maxMultiplier);
    auto configured = JsonExtensions::GetValue<std::vector<float>>(configuration, "maxDurationPerPosition");
    // A missing or empty list keeps the defaults, since front() and the clamp below need at least
    // one entry.
    if (!configured.empty())
        durations = std::move(configured);
}

void EMPDamageController::OnFixedStep() {
    // Several steps may follow the last one before the frame's end removes this.
    if (IsDestroyed())
        return;
    // Sinks at the leader's pace for everyone. By default it is 0.58 after 4 of 8 seconds, and a
    // kart released after 5 seconds has only come down to about 0.5.
    speedMultiplier = Lerp(instantMultiplier, maxMultiplier, elapsed / durations.front());
    elapsed += Time::FixedStep();
    // Read anew at each step, so overtaking changes the time that is left. Positions past the end
    // of the list use its last entry.
    const int position = std::clamp(lapCheck->GetCurrentPosition(), 0, static_cast<int>(durations.size()) - 1);
    if (elapsed < durations[static_cast<std::size_t>(position)])
        return;
    ShowSparks(false);
    OnPenaltyEnd.Raise(this);
}

void EMPDamageController::ShowSparks(bool shown) const {
    using enum KartExhaustController::BoostValue;
    const Ref<KartExhaustController> exhaust = InChildren<KartExhaustController>();
    exhaust->PlayGroup(shown ? DangerPoint : NoBoost);
    if (!shown)
        exhaust->StopEmit();
    InChildren<KartEffectsController>()->ToggleEmpParticles(shown);
}

/*
 * Runs a kart's drift as a small state machine, one step for each ManualFixedUpdate. The sideways
 * share of the motion starts a drift; while it lasts, a step follows its direction, raises
 * OnDriftStay, tests for an end and writes steering values into the physics settings. Karts
 * without a player skip the tests for start and end and take their state from SetDrift. Recorded
 * karts get their events from HandleGhostDrift, which keeps a flag of its own.
 */
#include "kart/physics/DriftController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "race/core/RaceController.h"
#include "weapons/core/DamageController.h"

#include <cmath>

namespace {

/// Seconds that the slide must point the other way before the drift changes sides.
constexpr float swapSidesTime = 0.5f;
/// Shares of top speed that a drift needs: to start, to go on, and for both while the kart scrapes along something.
constexpr float startSpeed = 0.3f;
// This is higher than startSpeed, so a drift begun at 40 % of top speed must gain speed within
// forceEndDriftTime, or it is ended.
constexpr float holdSpeed = 0.5f;
constexpr float scrapingSpeed = 0.8f;

} // namespace

void DriftController::Describe(Description<DriftController>& d) {
    d.Field("forceEndDriftTime", &DriftController::forceEndDriftTime);
}

void DriftController::OnCreate() {
    kartPhysics = Get<KartPhysicsController>();
    physicsSettings = Get<KartPhysicsSettings>();
    kartInput = Get<KartInputController>();
    damageController = Get<DamageController>();
}

void DriftController::ManualFixedUpdate(float dt) {
    const Player* player = physicsSettings->GetPlayer();
    // The slide of a recorded or remote driver isn't simulated here, so the settings below stay
    // untouched for them.
    if (player && ((player->IsGhost && !player->IsBot) || player->IsOtherPlayer()))
        return;
    // A kart that belongs to nobody only predicts another one, and is told when it drifts.
    const bool decides = player != nullptr;
    const int direction = kartPhysics->sidewaysSpeedSigned < 0 ? -1 : 1;
    const float side = std::abs(kartPhysics->sidewaysSpeedSigned);

    // This comes before the flag is tested, so a drift that starts now is already followed and
    // held in the same step.
    if (decides)
        CheckStart(direction, side, dt);
    if (!drifting) {
        physicsSettings->SidestepInput = 0;
        physicsSettings->SteerOffset = 0;
        physicsSettings->ToggleDriftingValues(false, side);
        return;
    }
    FollowDirection(direction, dt);
    OnDriftStay.Raise(side);
    if (decides)
        CheckEnd(direction, side, dt);
    HoldSlide(direction, side, decides ? Length(kartPhysics->velocity) : kartPhysics->velocityMagnitude, dt);
}

void DriftController::CheckStart(int direction, float side, float dt) {
    // Air time counts up by 1 a second and drains by 2, so the help after a jump is gone at most
    // half a second after landing.
    airTimer = Clamp01(airTimer + (kartPhysics->IsGrounded() ? -2 * dt : dt));
    // Holding the steering, or coming down from a jump, makes a smaller slide enough.
    const float threshold = Lerp(0.32f - 0.15f * airTimer, 0.1f, kartInput->GetInputTime());
    // Without steering, the threshold is 0.32 on the ground and falls to 0.17 after a full second
    // in the air. An input time of 0.5 on the ground gives 0.21.
    if (side > threshold && CanStartDrift())
        StartDrift(direction);
}

void DriftController::FollowDirection(int direction, float dt) {
    if (direction == driftDirection) {
        // Only an unbroken slide to the other side counts towards the swap; one step back to the
        // old side starts the count again.
        directionTimer = 0;
        return;
    }
    directionTimer += dt;
    if (directionTimer >= swapSidesTime) {
        // The offset was built up for the old side, so HoldSlide has to start from 0 for the new
        // one.
        physicsSettings->SteerOffset = 0;
        driftDirection = direction;
    }
}

void DriftController::CheckEnd(int direction, float side, float dt) {
    // Below 0.125 the slide is over whichever way it points; from there up to 0.3 it must also
    // point away from the drift's side. Either way the drift ends here only if the driver isn't
    // steering.
    const bool slideIsOver = (side < 0.3f && direction != driftDirection) || side < 0.125f;
    if (kartInput->GetNoInputTime() > 0 && slideIsOver)
        EndDrift(true);
    if (kartInput->GetInputTime() > 0.2f && kartInput->InputHasChanged() && side < 0.3f)
        EndDrift(true);

    if (!ForceEndDrift()) {
        forceEndDriftTimer = 0;
        return;
    }
    forceEndDriftTimer += dt;
    if (forceEndDriftTimer >= forceEndDriftTime)
        EndDrift(false);
}

void DriftController::HoldSlide(int direction, float side, float speed, float dt) {
    KartPhysicsSettings& settings = *physicsSettings;
    const auto outwards = static_cast<float>(direction);
    settings.ToggleDriftingValues(true, side);
    // Each step covers 3 * dt of the remaining way, which is 6 % for a dt of 0.02 s. The target
    // lies opposite to the slide.
    settings.SteerOffset = Lerp(settings.SteerOffset, -0.35f * outwards, 3 * dt);

    const float pace = Clamp01(speed / settings.GetMaxSpeed() * 0.75f + 0.25f);
    // At half of top speed pace is 0.5 * 0.75 + 0.25 = 0.625, and a slide below 0.2 cuts the push
    // to 0.1875. From top speed on, pace stays at 1.
    const float push = side < 0.2f ? 0.3f * pace : pace;
    // Without steering the push dies away much faster than it builds up: 40 % of the rest in a
    // step of 0.02 s, against 6 %.
    if (settings.SteerInput != 0)
        settings.SidestepInput = Lerp(settings.SidestepInput, push * outwards, 3 * dt);
    else
        settings.SidestepInput = Lerp(settings.SidestepInput, 0.0f, 20 * dt);
}

bool DriftController::IsFasterThan(float shareOfTopSpeed) const {
    const float needed = kartPhysics->IsColliding() ? scrapingSpeed : shareOfTopSpeed;
    return kartPhysics->velocityMagnitude >= physicsSettings->GetMaxSpeed() * needed;
}

bool DriftController::CanStartDrift() const {
    if (!kartPhysics || !physicsSettings) {
        Log::Error("kartPhysics is null (DriftController.CanStartDrift()), " + RaceController::Whereabouts());
        return false;
    }
    return !drifting && kartPhysics->IsGrounded() && IsFasterThan(startSpeed);
}

bool DriftController::ForceEndDrift() {
    if (damageController && damageController->takingDamage) {
        // A hit skips the grace time: with the timer already full, CheckEnd ends the drift in the
        // same step. Because of this write, the method is more than a query.
        forceEndDriftTimer = forceEndDriftTime;
        return true;
    }
    return !IsFasterThan(holdSpeed) || Dot(kartPhysics->velocity, kartPhysics->transformForward) < 0;
}

void DriftController::StartDrift(int direction) {
    driftDirection = direction;
    drifting = true;
    // What the last drift had run up would end a slow one in the very step in which it starts, again and again.
    forceEndDriftTimer = 0;
    OnDriftStart.Raise();
}

void DriftController::EndDrift(bool normalEnd) {
    // Only the flag changes here. The steering values are reset by the next ManualFixedUpdate that
    // finds no drift.
    drifting = false;
    OnDriftEnd.Raise(normalEnd);
}

void DriftController::ManualEndDrift() {
    EndDrift(true);
    // Takes 6 % off the sideways part of the velocity, so 10 becomes 9.4, and leaves the rest as
    // it is.
    kartPhysics->velocity -= Project(kartPhysics->velocity, kartPhysics->transformRight) * 0.06f;
}

void DriftController::SetDrift(bool drift) {
    // No event goes out, and driftDirection keeps its old side until FollowDirection corrects it.
    if (!physicsSettings->IsOwnKart())
        drifting = drift;
}

void DriftController::HandleGhostDrift(bool ghostDrifting) {
    // Compares with the last call: a change gives a start or an end, a repeated true gives a stay,
    // and a repeated false gives nothing. The caller must therefore also report false, or the end
    // is never raised.
    if (ghostDrifting && !oldGhostDrifting)
        OnDriftStart.Raise();
    else if (ghostDrifting)
        OnDriftStay.Raise(std::abs(kartPhysics->sidewaysSpeedSigned));
    else if (oldGhostDrifting)
        OnDriftEnd.Raise(true);
    oldGhostDrifting = ghostDrifting;
}

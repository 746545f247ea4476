/*
 * Gives a first boost on every device, then runs the timing game on the owner's alone. SetupTimer
 * opens a window, UpdateFixedLogic moves the timer, and ActivatePhase2 judges a press: a hit
 * boosts and opens the next window, while a miss, the last hit or a full sweep leads to End.
 */
#include "weapons/objects/ExplosiveBoostController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "net/room/Player.h"
#include "race/ui/UIController.h"
#include "weapons/core/WeaponController.h"

void ExplosiveBoostController::Describe(Description<ExplosiveBoostController>& d) {
    d.Field("TimerDuration", &ExplosiveBoostController::TimerDuration);
    d.Field("initialBoostLengthTime", &ExplosiveBoostController::initialBoostLengthTime);
    d.Field("phase2BoostLengthTimes", &ExplosiveBoostController::phase2BoostLengthTimes);
    d.Field("phase2BoostAreaSizes", &ExplosiveBoostController::phase2BoostAreaSizes);
    d.Field("boostAreaStartAt", &ExplosiveBoostController::boostAreaStartAt);
    d.Field("boostAreaLocationMaxVariation", &ExplosiveBoostController::boostAreaLocationMaxVariation);
    d.Field("boostAreaSizeMaxVariation", &ExplosiveBoostController::boostAreaSizeMaxVariation);
}

void ExplosiveBoostController::OnSpawn() {
    BaseSpawnable::OnSpawn();
    Boost(initialBoostLengthTime);
    // A copy hears of nothing after the first boost.
    IsOwner() ? SetupTimer() : Remove();
}

void ExplosiveBoostController::OnDestroy() {
    // Only the instance that set the dial hides it, and the interface may already be gone.
    if (showsDial && UIController::Instance() && UIController::Instance()->uiRange)
        UIController::Instance()->DisableRangeIndicator();
    BaseSpawnable::OnDestroy();
}

void ExplosiveBoostController::SetupTimer() {
    // With the defaults a window starts at 0.5 to 0.75 of the sweep, or 1.5 to 2.25 seconds. The
    // first is 0.14 to 0.26 wide, so its end can come to 1.01 and is clamped to 1.
    const float start = Clamp01(boostAreaStartAt + Random::rules.Float(0, boostAreaLocationMaxVariation));
    const float stretch = Random::rules.Float(1 - boostAreaSizeMaxVariation, 1 + boostAreaSizeMaxVariation);
    // There must be a size for every boost length, or at() throws when that window opens.
    const float end = Clamp01(start + phase2BoostAreaSizes.at(timesUsedInPhase2) * stretch);
    timer = 0;
    minOKTime = start * TimerDuration;
    maxOKTime = end * TimerDuration;
    showsDial = GetOwner().IsMe && UIController::Instance();
    if (showsDial)
        UIController::Instance()->SetRangeIndicator(TimerDuration, start, end);
}

void ExplosiveBoostController::UpdateFixedLogic() {
    timer += Time::FixedStep();
    if (timer > TimerDuration)
        End();
}

void ExplosiveBoostController::ActivatePhase2() {
    BaseSpawnable::ActivatePhase2();
    if (!IsInWindow())
        return End();
    PlayAccent();
    // The index advances after use, so SetupTimer below already takes the next window's size. With
    // three lengths, the third hit ends the game.
    Boost(phase2BoostLengthTimes.at(timesUsedInPhase2++));
    timesUsedInPhase2 < phase2BoostLengthTimes.size() ? SetupTimer() : End();
}

void ExplosiveBoostController::Boost(float seconds) const {
    kart->Get<KartBoostController>()->StartItemBoost(BoostType::ITEM, seconds);
}

void ExplosiveBoostController::End() {
    // The item slot is cleared first, while the kart, if it still exists, can be reached.
    if (kart)
        kart->Get<WeaponController>()->ClearItem();
    Remove();
}

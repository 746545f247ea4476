/*
 * Measures how eventful the race is for the player's kart and passes it to MusicManager as a
 * presence factor. Each frame Measure adds up recent place changes, pursuit, boost and final lap,
 * OnFrame eases `tension` towards the result, and PresenceOf turns it into a volume factor.
 */
#include "presentation/sound/RaceTension.h"

#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "presentation/sound/MusicManager.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"

namespace {

/// In even steps to the ear.
float PresenceOf(float tension) {
    // Equal steps of tension multiply the volume equally: 0 gives 0.17, 0.5 about 0.47 and 1 gives
    // 1.3.
    constexpr float calm = 0.17f, wild = 1.3f;
    return calm * std::pow(wild / calm, tension);
}

} // namespace

void RaceTension::OnStart() {
    lapCheck = Get<LapCheck>();
    boosts = Get<KartBoostController>();
    LapCheck::OnOwnPositionChanged.Add(this, &RaceTension::OnOwnPositionChanged);
}

void RaceTension::OnFrame() {
    constexpr float secondsToRise = 0.5f, secondsToCalm = 2.5f;
    const float measured = Measure();
    const float seconds = measured > tension ? secondsToRise : secondsToCalm;
    tension = Lerp(tension, measured, Time::Delta() / seconds);
    if (const Ref<MusicManager>& music = MusicManager::Instance())
        music->SetPresence(PresenceOf(tension));
}

float RaceTension::Measure() const {
    // Comes out as a presence of about 1.06, so outside the race itself the music plays near its
    // normal volume.
    constexpr float beforeAndAfter = 0.9f;
    const Ref<RaceController>& race = RaceController::Instance();
    if (!race || race->raceState != RaceState::RACE)
        return beforeAndAfter;
    constexpr float overtakingLasts = 8;
    const float sinceOvertaking = static_cast<float>(Time::Now() - lastOvertaking);
    float sum = 0.7f * Clamp01(1 - sinceOvertaking / overtakingLasts) + 0.3f * Pursuit();
    if (boosts->IsBoosting())
        sum += 0.2f;
    if (lapCheck->IsFinalLap())
        sum += 0.35f;
    // Sums up to 0.1 count as calm and from 0.8 as full tension; 0.45 lies halfway and gives 0.5.
    return SmoothStep(0, 1, InverseLerp(0.1f, 0.8f, sum));
}

float RaceTension::Pursuit() const {
    constexpr float reach = 12;
    float nearest = reach;
    for (const Ref<LapCheck>& rival : GameManager::sortedKarts)
        if (rival && rival != lapCheck && rival->IsRacer() && rival->GetDistanceToPlayer() >= 0)
            nearest = std::min(nearest, rival->GetDistanceToPlayer());
    // A rival 3 metres behind gives 0.75; none within 12 metres gives 0.
    return 1 - nearest / reach;
}

// Lost places count as well as gained ones, as both arguments are ignored.
void RaceTension::OnOwnPositionChanged(int, int) {
    lastOvertaking = Time::Now();
}

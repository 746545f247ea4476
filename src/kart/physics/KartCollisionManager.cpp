/*
 * Runs the fixed step for the karts of the race and pushes apart those that come too close. Each
 * step gathers the karts anew, lets them all do their physics step, then moves each one, either by
 * simulation or by its multiplayer update, and last compares them in pairs. A bump gives both
 * karts an impact, a shared particle effect and, when hit from the side, a wobble.
 */
#include "kart/physics/KartCollisionManager.h"

#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/sound/HapticsManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"

#include <cmath>

namespace {

// Measured between the two kartPositionFrom points, not between the surfaces of the karts.
constexpr float bumpDistance = 2;
constexpr float weakestBump = 12;
constexpr float strongestBump = 20;

bool IsOwn(const KartPhysicsHelper& kart) {
    return kart.kartPhysics->physicsSettings->IsOwnKart();
}

bool IsSimulatedHere(const KartPhysicsHelper& kart) {
    const Player* player = kart.kartPhysics->physicsSettings->GetPlayer();
    // A kart without a player counts as simulated here and so gets FinalMove.
    return !player || player->IsLocal();
}

bool CanBump(const KartPhysicsHelper& kart) {
    return !kart.ignoreCollision && kart.kartPhysics->IsCollisionEnabled();
}

/// Only a hit from the side rocks a kart.
void Wobble(KartPhysicsHelper& kart, Vec3 towardsOther) {
    // Near 1 or -1 when the other kart is right beside, near 0 when it is ahead or behind. The
    // sign gives the side: negative is left.
    const float side = Dot(kart.kartPhysics->transformRight, towardsOther);
    if (std::abs(side) <= 0.45f)
        return;
    if (const Ref<KartVisualController> visuals = kart.InChildren<KartVisualController>())
        visuals->WobbleAnimation(side < 0 ? -1 : 1);
    if (IsOwn(kart))
        HapticsManager::PlayHaptic(ZestHapticType::Bump);
}

void Bump(KartPhysicsHelper& a, KartPhysicsHelper& b) {
    const Vec3 offset = a.kartPositionFrom - b.kartPositionFrom;
    const Vec3 apart = Normalise(offset);
    // The difference of the two velocities along the line between the karts; movement across that
    // line adds nothing.
    const Vec3 closing = Project(a.kartVelocity, apart) - Project(b.kartVelocity, apart);
    // Even a light touch pushes with 12. A difference of 10 becomes 12, one of 25 becomes 20, and
    // 15 stays.
    const float strength = Clamp(Length(closing), weakestBump, strongestBump);
    // The offset runs from b to a, so a is pushed along it and b the opposite way, with equal
    // strength.
    a.kartPhysics->ApplyCollisionImpact(apart * strength);
    b.kartPhysics->ApplyCollisionImpact(-apart * strength);

    if (const Ref<ParticleManager> particles = ParticleManager::Instance())
        particles->CreateKartCollisionEffect(a.transform, b.kartPositionFrom + offset * 0.5f + Vec3::up);
    Wobble(a, -apart);
    Wobble(b, apart);

    const Ref<RaceController> race = RaceController::Instance();
    const bool finished = race && race->raceState == RaceState::FINISHED;
    if ((!finished && IsOwn(a)) || IsOwn(b))
        KartCollisionManager::OnCurrentPlayerCollision.Raise();
}

} // namespace

Event<> KartCollisionManager::OnCurrentPlayerCollision;

void KartCollisionManager::OnCreate() {
    karts.reserve(10);
}

void KartCollisionManager::OnFixedStep() {
    // Rebuilt each step, so karts that join or leave are picked up without any registration.
    CollectKarts();
    const float dt = Time::FixedStep();
    // No kart moves before all have looked at the ground, so that all see each other where the step began.
    for (const Ref<KartPhysicsHelper>& kart : karts)
        kart->PhysicsStep(dt);
    for (const Ref<KartPhysicsHelper>& kart : karts) {
        if (IsSimulatedHere(*kart))
            kart->FinalMove(dt);
        else
            kart->MultiplayerUpdate(dt);
    }
    if (useCollision)
        ResolveBumps();
}

void KartCollisionManager::CollectKarts() {
    karts.clear();
    for (const Ref<LapCheck>& lapCheck : GameHelper::Instance()->Karts())
        if (lapCheck && lapCheck->physicsHelper)
            karts.push_back(lapCheck->physicsHelper);
}

void KartCollisionManager::ResolveBumps() {
    // The second index starts after the first, so each pair is tested once and no kart meets
    // itself: ten karts make 45 pairs.
    for (std::size_t first = 0; first < karts.size(); ++first) {
        for (std::size_t second = first + 1; second < karts.size(); ++second) {
            KartPhysicsHelper& a = *karts[first];
            KartPhysicsHelper& b = *karts[second];
            // Compares squares, 4 for a distance of 2, to spare the square root.
            const bool touching = SquaredLength(a.kartPositionFrom - b.kartPositionFrom) < bumpDistance * bumpDistance;
            // One kart that can't collide is enough to cancel the bump for both.
            if (touching && CanBump(a) && CanBump(b))
                Bump(a, b);
        }
    }
}

#include "support/ThumbDriver.h"

#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/track/SplineSampler.h"
#include "race/core/LapCheck.h"
#include "support/RightOnScreen.h"

#include <numeric>

namespace {

constexpr float lookAheadSeconds = 1;
/// Degrees off the aim that aren't worth a touch. Turning in late and holding on is what starts a drift.
constexpr float toleranceWithGrip = 10;
constexpr float toleranceInDrift = 3;

} // namespace

ThumbDriver::ThumbDriver(Ref<SceneObject> kart, float reactionSeconds, std::shared_ptr<Hand> hand)
    : kart(std::move(kart)), hand(std::move(hand)),
      pending(static_cast<std::size_t>(RoundToInt(reactionSeconds / Time::FixedStep()))) {}

void ThumbDriver::Drive() {
    lastDecision = Decide();
    pending.push_back(lastDecision);
    hand->Steer(pending.front() * static_cast<int>(RightOnScreen()));
    pending.pop_front();
}

int ThumbDriver::Decide() const {
    const KartPhysicsController& physics = *kart->Get<KartPhysicsController>();
    const LapCheck& laps = *kart->Get<LapCheck>();
    const float delay = static_cast<float>(pending.size()) * Time::FixedStep();
    const float metresAhead = 8 + physics.velocityMagnitude * (lookAheadSeconds + delay);
    const float there = Repeat(laps.GetSplineData().GetPercent() + metresAhead / laps.splineLength, 1);
    const Vec3 here = kart->transform->Position() + physics.velocity * delay;
    const Vec3 toAim = laps.splineSampler->Evaluate(there).GetPosition() - here;

    // A person knows roughly where the kart will point once the touches that are under way have acted.
    const float turnUnderWay = 0.6f * physics.physicsSettings->GetTurnSpeed() * Time::FixedStep() *
                               static_cast<float>(std::accumulate(pending.begin(), pending.end(), 0));
    const Vec3 course = Lerp(physics.velocityNormalized, physics.transformForward, 0.65f);
    const float error = SignedAngle(course.WithY(0), toAim.WithY(0), Vec3::up) - turnUnderWay;
    const auto side = static_cast<int>(Sign(error));
    if (physics.driftController->IsDrifting())
        return std::abs(error) > toleranceInDrift ? side : 0;
    return std::abs(error) > toleranceWithGrip || side == lastDecision ? side : 0;
}

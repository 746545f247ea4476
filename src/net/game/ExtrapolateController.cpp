#include "net/game/ExtrapolateController.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/MultiplayerCar.h"

#include <algorithm>

namespace {

/// A prediction reaches this far past the present, to last until the next state even if that one is late.
constexpr double reserveMilliseconds = 300;

void PutIntoState(KartPhysicsController& twin, const MultiplayerData& state) {
    twin.rb->SetPose(state.position, state.orientation);
    twin.UpdateValues();
    twin.SetVelocity(state.velocity);
    twin.UpdateVelocity();
    // A state doesn't tell of the battery or of how strong a boost is. Braked to its plain top speed, a kart that has
    // them would be shown metres behind. Only a boost spares it the slowness of the ground.
    KartPhysicsSettings& settings = *twin.physicsSettings;
    const float speed = Length(state.velocity - Project(state.velocity, twin.transformUp));
    settings.SetBoostValues(1, std::max(1.0f, speed / settings.maxSpeed), state.boosting > 0 ? 1 : 0);
    if (state.drifting <= 0)
        twin.driftController->ManualEndDrift();
    else
        twin.driftController->ForceStartDrift(Dot(state.velocity, twin.transformRight) > 0 ? 1 : -1);
}

} // namespace

void ExtrapolationAccuracy::Describe(Description<ExtrapolationAccuracy>& d) {
    d.Field("MaxDistance", &ExtrapolationAccuracy::MaxDistance);
    d.Field("MaxSamples", &ExtrapolationAccuracy::MaxSamples);
    d.Field("FixedStepMultiplier", &ExtrapolationAccuracy::FixedStepMultiplier);
}

void ExtrapolateController::Describe(Description<ExtrapolateController>& d) {
    d.Field("twinTemplate", &ExtrapolateController::twinTemplate);
    d.Field("minSamples", &ExtrapolateController::minSamples);
    d.Field("MaxDistance", &ExtrapolateController::MaxDistance);
    d.Field("AccuracyCategories", &ExtrapolateController::AccuracyCategories);
}

ExtrapolationAccuracy ExtrapolateController::AccuracyAt(float distance) const {
    for (const ExtrapolationAccuracy& category : AccuracyCategories)
        if (static_cast<float>(category.MaxDistance) > distance)
            return category;
    return {};
}

void ExtrapolateController::Extrapolate(MultiplayerCar& car, const MultiplayerData& state, int latency,
                                        std::vector<MultiplayerData>& predicted) const {
    if (!car.ExtrapolationKart) {
        car.ExtrapolationKart = SceneObject::Create(twinTemplate)->Get<KartPhysicsHelper>();
        car.ExtrapolationKart->kartPhysics->StartEngine();
    }
    KartPhysicsHelper& twin = *car.ExtrapolationKart;
    twin.kartPhysics->physicsSettings->OverrideExtrapolationStats(*car.Get<KartPhysicsSettings>(), state.friction);
    PutIntoState(*twin.kartPhysics, state);
    DoExtrapolation(twin, state, latency, predicted, car.ExtrapolationAccuracy);
}

void ExtrapolateController::DoExtrapolation(KartPhysicsHelper& twin, const MultiplayerData& state, int latency,
                                            std::vector<MultiplayerData>& predicted,
                                            const ExtrapolationAccuracy& accuracy) const {
    const float step = Time::FixedStep() * accuracy.FixedStepMultiplier;
    if (step <= 0)
        return;
    const double needed = std::ceil((latency + reserveMilliseconds) / (step * 1000));
    const double count = std::min<double>(std::max<double>(needed, minSamples), accuracy.MaxSamples);
    for (int index = 1; index <= count; ++index) {
        twin.PhysicsStep(step);
        twin.FinalMoveSimple(step);
        predicted.push_back({.position = twin.transform->Position(),
                             .orientation = twin.transform->Rotation(),
                             .velocity = twin.kartVelocity,
                             .steering = state.steering,
                             .drifting = state.drifting,
                             .boosting = state.boosting,
                             .timestamp = state.timestamp + step * static_cast<double>(index)});
    }
}

/*
 * Steers a kart with full left, full right or nothing, from what it saw some time ago. Each
 * `Drive` measures the angle to a wandering point ahead, queues it and acts on the oldest one in
 * the queue. It must be called once per fixed step, as the delay is counted in calls.
 */
#pragma once

#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/AIView.h"
#include "race/core/LapCheck.h"
#include "support/Hand.h"
#include "support/RightOnScreen.h"

#include <deque>

/// Somebody at the controls for the first time: late, coarse, weaving about the middle and blind to the coins.
class SloppyDriver {
public:
    // The zeros in the queue are the delay: 0.3 seconds at a step of 0.02 make 15 calls during
    // which it steers straight.
    SloppyDriver(Ref<SceneObject> kart, float reactionSeconds, std::shared_ptr<Hand> hand = Hand::Named("keys"))
        : kart(std::move(kart)), hand(std::move(hand)),
          pending(static_cast<std::size_t>(RoundToInt(reactionSeconds / Time::FixedStep()))) {}

    void Drive() {
        constexpr float tolerance = 8;
        pending.push_back(DegreesOffAim() * RightOnScreen());
        hand->Steer(pending.front() < -tolerance ? -1 : pending.front() > tolerance ? 1 : 0);
        pending.pop_front();
    }

private:
    float DegreesOffAim() const {
        const KartPhysicsController& physics = *kart->Get<KartPhysicsController>();
        const LapCheck& laps = *kart->Get<LapCheck>();
        const float metresAhead = 8 + 0.9f * physics.velocityMagnitude;
        // Wraps past the finish line: 0.98 of the lap plus 0.05 gives 0.03.
        const float there = Repeat(laps.GetSplineData().GetPercent() + metresAhead / laps.splineLength, 1);
        // The sideways offset swings between -3 and 3, about once in seven seconds.
        const Vec3 aim = Beside(laps.splineSampler->Evaluate(there), 3 * std::sin(0.9f * laps.GetCurrentTotalTime()));
        const Vec3 course = Lerp(physics.velocityNormalized, physics.transformForward, 0.8f);
        return SignedAngle(course.WithY(0), (aim - kart->transform->Position()).WithY(0), Vec3::up);
    }

    Ref<SceneObject> kart;
    std::shared_ptr<Hand> hand;
    std::deque<float> pending;
};

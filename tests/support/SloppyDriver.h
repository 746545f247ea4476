#pragma once

#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/AIView.h"
#include "race/core/LapCheck.h"
#include "support/RightOnScreen.h"

#include <deque>

/// Somebody at the controls for the first time: late, coarse, weaving about the middle and blind to the coins.
class SloppyDriver {
public:
    enum class Hands { OnKeys, OnScreen };

    SloppyDriver(Ref<SceneObject> kart, float reactionSeconds, Hands hands = Hands::OnKeys)
        : kart(std::move(kart)), hands(hands),
          pending(static_cast<std::size_t>(RoundToInt(reactionSeconds / Time::FixedStep()))) {}

    void Drive() {
        constexpr float tolerance = 8;
        pending.push_back(DegreesOffAim() * RightOnScreen());
        Hold(pending.front() < -tolerance ? -1 : pending.front() > tolerance ? 1 : 0);
        pending.pop_front();
    }

    /// -1 is left, 1 is right, and 0 lets go.
    void Hold(int side) {
        const auto thumbOf = [](int each) { return each < 0 ? 1 : 2; };
        if (hands == Hands::OnKeys) {
            Input::FeedKey(Key::Left, side < 0);
            Input::FeedKey(Key::Right, side > 0);
        } else if (side != heldSide) {
            if (heldSide != 0)
                Input::EndTouch(thumbOf(heldSide));
            if (side != 0)
                Input::BeginFinger(thumbOf(side), Scale(Screen::Size(), {side < 0 ? 0.08f : 0.92f, 0.12f}));
        }
        heldSide = side;
    }

private:
    float DegreesOffAim() const {
        const KartPhysicsController& physics = *kart->Get<KartPhysicsController>();
        const LapCheck& laps = *kart->Get<LapCheck>();
        const float metresAhead = 8 + 0.9f * physics.velocityMagnitude;
        const float there = Repeat(laps.GetSplineData().GetPercent() + metresAhead / laps.splineLength, 1);
        const Vec3 aim = Beside(laps.splineSampler->Evaluate(there), 3 * std::sin(0.9f * laps.GetCurrentTotalTime()));
        const Vec3 course = Lerp(physics.velocityNormalized, physics.transformForward, 0.8f);
        return SignedAngle(course.WithY(0), (aim - kart->transform->Position()).WithY(0), Vec3::up);
    }

    Ref<SceneObject> kart;
    Hands hands;
    int heldSide = 0;
    std::deque<float> pending;
};

#pragma once

#include "engine/time/Time.h"
#include "race/core/LapCheck.h"
#include "support/Hand.h"
#include "support/TestRace.h"
#include "weapons/core/WeaponController.h"

/// Somebody who never aims: whatever is in the slot goes off, some seconds after it came or was last pressed.
class BlindFire {
public:
    explicit BlindFire(float seconds, std::shared_ptr<Hand> hand = Hand::Named("keys"))
        : seconds(seconds), hand(std::move(hand)) {}

    /// Before each frame of 0.02 s.
    void Drive() {
        secondsArmed = TestRace::OwnKart()->Get<WeaponController>()->HasWeapon() ? secondsArmed + Time::FixedStep() : 0;
        const bool isDue = secondsArmed > seconds;
        hand->Fire(isDue);
        if (isDue)
            secondsArmed = 0;
    }

private:
    float seconds;
    std::shared_ptr<Hand> hand;
    float secondsArmed = 0;
};

#pragma once

#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"
#include "race/core/LapCheck.h"
#include "support/TestRace.h"
#include "weapons/core/WeaponController.h"

/// Somebody who never aims: whatever is in the slot goes off, some seconds after it came or was last pressed.
class BlindFire {
public:
    explicit BlindFire(float seconds) : seconds(seconds) {}

    /// Before each frame of 0.02 s.
    void Drive() {
        secondsArmed = TestRace::OwnKart()->Get<WeaponController>()->HasWeapon() ? secondsArmed + Time::FixedStep() : 0;
        const bool isDue = secondsArmed > seconds;
        Input::FeedKey(Key::Space, isDue);
        if (isDue)
            secondsArmed = 0;
    }

private:
    float seconds;
    float secondsArmed = 0;
};

#pragma once

#include "engine/base/Function.h"
#include "race/ai/Autopilot.h"
#include "support/Hand.h"

#include <optional>
#include <string_view>

/// Who drives in the races of the evenings: "computer", or a person, as tidy as "thumb 0.2" or as "sloppy 0.3". The
/// number is the reaction time in seconds.
class EveningDriver {
public:
    EveningDriver(std::string_view who, std::shared_ptr<Hand> hand);

    /// Before each frame of 0.02 s, in a race or not.
    void Drive();

private:
    std::optional<Autopilot> autopilot;
    /// Takes the wheel of a kart, and gives what is to be done in each frame.
    Function<Function<void()>(Ref<SceneObject> kart)> takeWheel;
    Function<void()> drive;
};

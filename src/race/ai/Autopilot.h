#pragma once

#include "engine/base/Ref.h"

#include <string_view>

class AIDef;

/// For as long as it exists, a computer driver takes the player's place in every race, from the countdown on.
/// It serves `--drive computer`, tests and benchmarks.
class Autopilot : public Linked {
public:
    /// `driver` is the path of an `AIDef`.
    explicit Autopilot(std::string_view driver = "RivalSkills/Regular");

private:
    void TakeOver();

    Ref<AIDef> definition;
};

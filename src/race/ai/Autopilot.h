#pragma once

#include "engine/base/Ref.h"

#include <string_view>

class AIDef;

/// For as long as it exists, a computer driver takes the player's place in every race, from the countdown on.
/// It serves `--drive computer`, tests and benchmarks.
class Autopilot : public Linked {
public:
    /// How fast the kart is: as the driver's definition says, or as the player's levels and parts have made it.
    enum class Upgrades { OfDriver, OfPlayer };

    static constexpr std::string_view usualDriver = "RivalSkills/Regular";

    /// `driver` is the path of an `AIDef`.
    explicit Autopilot(std::string_view driver = usualDriver, Upgrades upgrades = Upgrades::OfDriver);

private:
    void TakeOver();

    Ref<AIDef> definition;
    Upgrades upgrades;
};

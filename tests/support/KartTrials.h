#pragma once

#include "backend/player/BackendPart.h"
#include "support/ProvingGround.h"

#include <span>
#include <string>
#include <string_view>

class KartStatsDef;

/// How fast a kart laps a track with nobody else on it: for the tables of `compare_karts` and the tests of the field.
namespace LapTrials {

enum class Driver {
    Computer,
    /// Only presses left and right, and late: its lines are as good as the kart turns.
    Person,
};

/// Those that raise a kart's stats.
inline constexpr std::string_view statParts[] = {"PART_ENGINE", "PART_TURBO", "PART_GEARBOX", "PART_STEERING",
                                                 "PART_INCREASED_AIR_TIME"};

/// A part that has had so many upgrades since it was found, or all that it can have.
BackendPart Upgraded(std::string_view name, int upgrades);
/// Puts the player into a kart at this level, with these parts.
void Enter(const std::string& kartID, int level = 1, const std::vector<BackendPart>& parts = {});
/// In the order in which they open.
std::vector<std::string> Tracks();
/// Seconds a lap: the middle one of so many drives.
float Lap(const std::string& track, int drives, Driver driver = Driver::Computer);
/// Seconds a lap of a person who also gets the best start, and fires what the boxes give: the mean of so many races.
float RacingLap(const std::string& track, int races, int rivals);

} // namespace LapTrials

/// What a kart can do on a bare plain, one strength at a time.
class StrengthTrials : private ProvingGround {
public:
    /// Of all figures more is better.
    struct Strength {
        std::string_view name;
        float (StrengthTrials::*measure)();
    };

    static std::span<const Strength> All();

    StrengthTrials();
    float Measure(const Strength& strength, const Ref<KartStatsDef>& stats);

private:
    float MetresFromTheStart();
    float TopSpeed();
    float DegreesRoundABend();
    float DegreesOfADrift();
    float MetresWonByADriftBoost();
    float MetresOfAJump();
    float SpeedOnGrass();
    float SpeedOnSand();
    float DegreesRoundABendOnIce();

    float MetresIn(float seconds) const;
    float SpeedOn(std::string_view surface);
    void Cover(std::string_view surface);

    Ref<BoxCollider> plain;
    TestKart kart;
};

// Shows how karts and parts drive: `build/compare_karts [strengths|karts|parts|PART] [DRIVES]`. After a change to
// `Karts`, `Parts` or `Surfaces` it tells whether each kart still has its strength, and each upgrade its worth.

#include "app/Game.h"
#include "backend/data/Shared.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "support/EngineTest.h"
#include "support/KartTrials.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string_view>

namespace {

void ShowStrengths() {
    StrengthTrials trials;
    fmt::print("{:<10}", "");
    for (const StrengthTrials::Strength& strength : StrengthTrials::All())
        fmt::print("{:>13}", strength.name);
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        fmt::print("\n{:<10}", kart->GetLocalizedName());
        for (const StrengthTrials::Strength& strength : StrengthTrials::All())
            fmt::print("{:>13.1f}", trials.Measure(strength, kart->kartStats));
    }
    fmt::print("\n\n");
}

void ShowTracks() {
    fmt::print("{:<26}", "seconds a lap");
    for (const std::string& track : LapTrials::Tracks())
        fmt::print("{:>15}", track);
    fmt::print("{:>8}\n", "mean");
}

void ShowLaps(const std::string& name, int drives) {
    for (const LapTrials::Driver driver : {LapTrials::Driver::Computer, LapTrials::Driver::Person}) {
        fmt::print("{:<18}{:<8}", name, driver == LapTrials::Driver::Computer ? "computer" : "person");
        const std::vector<std::string> tracks = LapTrials::Tracks();
        float sum = 0;
        for (const std::string& track : tracks) {
            const float lap = LapTrials::Lap(track, drives, driver);
            fmt::print("{:>15.2f}", lap);
            sum += lap;
        }
        fmt::print("{:>8.2f}\n", sum / static_cast<float>(tracks.size()));
        std::fflush(stdout);
    }
}

void ShowKarts(int drives) {
    ShowTracks();
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        LapTrials::Enter(kart->kartID);
        ShowLaps(kart->GetLocalizedName(), drives);
    }
    fmt::print("\n");
}

/// Parts that show only where others race, too.
constexpr std::string_view partsAgainstRivals[] = {
    "PART_BOMB_RADIUS",       "PART_ENERGY_ON_HIT_ENEMY", "PART_HACKING_LEGENDARY",    "PART_LONGER_NITRO",
    "PART_LOSER_SPEED_BOOST", "PART_LOSE_ENERGY_NO_STUN", "PART_QUICKER_HIT_RECOVERY", "PART_SLIPSTREAM_BOOST"};

/// What a person wins by each part in the first kart: as it is found, with three upgrades, and with all.
class PartTable {
public:
    explicit PartTable(int drives) : drives(drives) {
        fmt::print("{:<30}", "seconds won a lap");
        for (const std::string& track : tracks)
            fmt::print("{:>15}", track);
        fmt::print("{:>8}\n", "mean");
    }

    void Show(const std::string& part) {
        const int rivals = std::ranges::count(partsAgainstRivals, part) > 0 ? 5 : 0;
        if (!without.contains(rivals))
            without[rivals] = Laps({}, rivals);
        for (const int upgrades : {0, 3, 10}) {
            const std::vector<float> laps = Laps({LapTrials::Upgraded(part, upgrades)}, rivals);
            fmt::print("{:<27}{:>3}", part, upgrades);
            float sum = 0;
            for (std::size_t track = 0; track < tracks.size(); ++track) {
                const float won = without[rivals][track] - laps[track];
                fmt::print("{:>15.2f}", won);
                sum += won;
            }
            fmt::print("{:>8.2f}\n", sum / static_cast<float>(tracks.size()));
            std::fflush(stdout);
        }
    }

private:
    std::vector<float> Laps(const std::vector<BackendPart>& parts, int rivals) const {
        LapTrials::Enter("KART_KART", 1, parts);
        std::vector<float> laps;
        for (const std::string& track : tracks)
            laps.push_back(LapTrials::RacingLap(track, drives, rivals));
        return laps;
    }

    int drives;
    std::vector<std::string> tracks = LapTrials::Tracks();
    /// By the number of rivals.
    std::map<int, std::vector<float>> without;
};

} // namespace

int main(int argc, char** argv) try {
    const std::string_view table = argc > 1 ? argv[1] : "";
    const int drives = argc > 2 ? std::atoi(argv[2]) : 10;
    const TestEngine engine;
    Game::Begin();
    if (table.empty() || table == "strengths")
        ShowStrengths();
    if (table.empty() || table == "karts")
        ShowKarts(drives);
    if (table.empty() || table.starts_with("part") || table.starts_with("PART")) {
        PartTable parts(drives);
        for (const std::string& part : Shared::GetPartList())
            if (!table.starts_with("PART") || table == part)
                parts.Show(part);
    }
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}

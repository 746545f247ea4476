// Shows how karts and parts drive: `build/compare_karts [strengths|karts|parts] [DRIVES]`. After a change to `Karts`,
// `Parts` or `Surfaces` it tells whether each kart still has its strength, and each upgrade its worth.

#include "app/Game.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "support/EngineTest.h"
#include "support/KartTrials.h"

#include <cstdlib>
#include <string_view>

namespace {

void ShowStrengths() {
    StrengthTrials trials;
    fmt::print("{:<10}", "");
    for (const StrengthTrials::Strength& strength : StrengthTrials::All())
        fmt::print("{:>13}", strength.name);
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        fmt::print("\n{:<10}", kart->friendlyName);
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
        ShowLaps(kart->friendlyName, drives);
    }
    fmt::print("\n");
}

/// In the first kart: without parts, and with one that was just found, has three upgrades, and has all.
void ShowParts(int drives) {
    ShowTracks();
    LapTrials::Enter("KART_KART");
    ShowLaps("none", drives);
    for (const std::string_view name : LapTrials::statParts)
        for (const int upgrades : {0, 3, 10}) {
            LapTrials::Enter("KART_KART", 1, {LapTrials::Upgraded(name, upgrades)});
            ShowLaps(fmt::format("{} {}", name, upgrades), drives);
        }
}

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
    if (table.empty() || table == "parts")
        ShowParts(drives);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}

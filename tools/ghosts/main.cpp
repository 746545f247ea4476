// Records the ghosts that come with the tracks: `build/record_ghosts content [TRACK...]`.

#include "app/Game.h"
#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/core/LevelManager.h"
#include "race/ghosts/CareerGhostRecorderHelper.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"

#include <cmath>
#include <filesystem>

namespace {

/// The best of several tries is a drive without a blunder, which is worth following.
struct Grade {
    std::string_view name;
    std::string_view driver;
    float speedMultiplier;
    int tries;
};

constexpr Grade grades[] = {
    {"Easy", "RivalSkills/Novice", 0.86f, 3},
    {"Medium", "RivalSkills/Regular", 0.92f, 3},
    {"Hard", "RivalSkills/Regular", 0.97f, 4},
    {"Hidden", "RivalSkills/Ace", 1, 12},
};

struct Drive {
    float time = INFINITY;
    std::string ghost;
};

Drive DriveOnce(const std::string& trackID, int seed) {
    CareerGhostRecorderHelper& recorder = *CareerGhostRecorderHelper::Instance();
    Random::rules = Random(seed);
    recorder.Recording = true;
    TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = trackID});
    TestRace::Start();
    TestRace::Finish();
    if (!TestEngine::RunUntil([&] { return !recorder.Recording; }))
        throw std::runtime_error("The drive was not saved");
    return {TestRace::OwnKart()->GetPlayerResult().totalTime, recorder.recordedGhost};
}

Drive BestDrive(const std::string& trackID, const Grade& grade) {
    const Autopilot autopilot(grade.driver);
    Assets::Load<AIDef>(grade.driver)->speedMultiplier = grade.speedMultiplier;
    Drive best;
    for (int seed = 1; seed <= grade.tries; ++seed)
        if (Drive drive = DriveOnce(trackID, seed); drive.time < best.time)
            best = std::move(drive);
    return best;
}

} // namespace

int main(int argc, char** argv) try {
    if (argc < 2)
        throw std::runtime_error("Usage: record_ghosts CONTENT_FOLDER [TRACK...]");
    const TestEngine engine;
    Game::Begin();
    std::vector<std::string> tracks(argv + 2, argv + argc);
    if (tracks.empty())
        for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels)
            tracks.push_back(track->trackID);

    for (const std::string& trackID : tracks) {
        const std::string folder = fmt::format("{}/Ghosts/{}", argv[1], trackID);
        std::filesystem::create_directories(folder);
        for (const Grade& grade : grades) {
            const Drive drive = BestDrive(trackID, grade);
            if (!Files::Write(fmt::format("{}/{}.bytes", folder, grade.name), drive.ghost))
                throw std::runtime_error("Cannot write into " + folder);
            fmt::print("{} {}: {:.2f} s\n", trackID, grade.name, drive.time);
        }
    }
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}

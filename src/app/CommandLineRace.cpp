#include "app/CommandLineRace.h"

#include "app/Options.h"
#include "engine/describe/Enums.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/RaceRequest.h"
#include "race/ui/UIController.h"

namespace {

/// Seconds in which a person would look at the finish, and at the podium.
constexpr double timeAtFinish = 3;
constexpr double timeAtPodium = 8;

bool IsRaceFinished() {
    return RaceController::Instance() && RaceController::Instance()->raceState == RaceState::FINISHED;
}

} // namespace

CommandLineRace::CommandLineRace(const Options& options) : options(options) {
    if (options.computerDrives)
        autopilot.emplace();
}

bool CommandLineRace::Start() const {
    const std::optional<GameType> type = ParseEnum<GameType>(options.race);
    if (!type) {
        Log::Error(fmt::format("--race: there is no kind of race called {}", options.race));
        return false;
    }
    RaceRequest request{.type = *type, .laps = options.laps, .bots = options.bots};
    if (!options.track.empty())
        request.trackID = options.track;
    if (!StartRace(request))
        return false;
    // With no window and no script, nobody else would press on.
    if (autopilot && options.script.empty() && options.program.presentation != Presentation::Window)
        Program::Start(WatchToTheEnd(!options.frames));
    return true;
}

Routine CommandLineRace::WatchToTheEnd(bool endsProgram) {
    // The menu comes if the track can't be loaded.
    co_await Until([] { return IsRaceFinished() || LevelManager::Instance()->IsMainMenu(); });
    if (IsRaceFinished()) {
        co_await Seconds(timeAtFinish);
        UIController::Instance()->OnContinueButton();
        co_await Seconds(timeAtPodium);
    }
    if (endsProgram)
        Program::RequestEnd();
}

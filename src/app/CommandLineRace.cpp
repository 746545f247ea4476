/*
 * Turns the race options into a running race. Start picks between a career level, an offline
 * request and the online search, and an unknown kind of race ends there with a log line and false.
 * The online search can't finish inside Start: FindMatch waits over the following frames, and what
 * goes wrong then shows only in hasFailed, which the caller has to poll. When the computer drives
 * without a window or a script, handlers and a second routine press what a person would.
 */
#include "app/CommandLineRace.h"

#include "app/Options.h"
#include "backend/client/Backend.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Enums.h"
#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/servers/ServerHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/RaceRequest.h"
#include "race/goals/RaceGoalManager.h"
#include "race/tutorials/Lessons.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/UIController.h"

namespace {

/// Seconds in which a person would look at the finish, and at the podium.
constexpr double timeAtFinish = 3;
constexpr double timeAtPodium = 8;
/// Seconds for the login, the search, and players who are late for their room.
constexpr double longestSearch = 40;

// Without a controller the answer is false, so this can be asked before a race is loaded and after
// it has gone.
bool IsRaceFinished() {
    return RaceController::Instance() && RaceController::Instance()->raceState == RaceState::FINISHED;
}

} // namespace

CommandLineRace::CommandLineRace(const Options& options) : options(options) {
    if (options.computerDrives)
        autopilot.emplace(Autopilot::usualDriver, Autopilot::Upgrades::OfPlayer);
    if (options.showsWeaponPanel)
        RaceController::OnCountdownStart.Add(
            this, [] { SceneObject::Create(Assets::Load<SceneObject>("Weapons/DebugPanel")); });
}

bool CommandLineRace::Start() {
    const std::optional<GameType> type = ParseEnum<GameType>(options.race);
    if (!type) {
        Log::Error(fmt::format("--race: there is no kind of race called {}", options.race));
        return false;
    }
    // A level counts only for a career kind; with another kind, or without --level, the kind alone
    // decides.
    if (!(IsCareerLevel(*type) && options.level ? StartLevel(*options.level) : StartRaceOf(*type)))
        return false;
    // With no window and no script, nobody else would press on.
    if (autopilot && options.script.empty() && options.program.presentation != Presentation::Window) {
        AnswerLessons();
        Program::Start(WatchToTheEnd(!options.frames));
    }
    // FindMatch may have failed by now or may fail in a later frame, so true means only that
    // nothing has gone wrong yet.
    return !hasFailed;
}

bool CommandLineRace::StartLevel(int levelID) {
    // The order matters: careerLevel is read only once the level has been selected. If the
    // selection fails, isOnline is false and StartCareerLevel decides the outcome.
    const bool isOnline = LevelManager::Instance()->SelectCareerLevel(levelID) &&
                          GameManager::careerLevel->gameType == GameType::MULTIPLAYER;
    RaceGoalManager::Instance()->SetMultiplayerCareer(isOnline);
    return isOnline ? StartRaceOf(GameType::MULTIPLAYER) : StartCareerLevel(levelID);
}

bool CommandLineRace::StartRaceOf(GameType type) {
    if (type == GameType::MULTIPLAYER) {
        Program::Start(FindMatch());
        return true;
    }
    RaceRequest request{.type = type, .laps = options.laps, .bots = options.bots};
    if (!options.track.empty())
        request.trackID = options.track;
    return StartRace(request);
}

Routine CommandLineRace::FindMatch() {
    if (!Backend::Instance()->HasServer())
        co_return Fail("it needs a server: use ./play, or --server HOST:PORT");
    // Both waits share this one deadline: if the login takes 30 of the 40 seconds, 10 are left for
    // the match. It is in real time because a fixed step lets the game's clock run ahead.
    const double end = Time::RealNow() + longestSearch;
    const auto isLate = [end] { return Time::RealNow() > end; };
    const auto isServerThere = [] { return Backend::HasLoggedIn() && ServerHelper::Instance()->BestServer(); };
    co_await Until([&] { return isServerThere() || isLate(); });
    if (!isServerThere())
        co_return Fail("the server doesn't answer");

    MatchmakingHelper::Instance()->SetQueue(std::string(MatchmakingHelper::rankedQueue));
    MatchmakingHelper::Instance()->Connect();
    co_await Until([&] { return GameManager::IsOnline() || isLate(); });
    if (!GameManager::IsOnline())
        Fail("no match was found");
}

void CommandLineRace::Fail(std::string_view why) {
    Log::Error(fmt::format("--race {}: {}", options.race, why));
    hasFailed = true;
}

/// Two kinds stop the race until somebody presses something.
void CommandLineRace::AnswerLessons() {
    TutorialHelper::OnGameTutorialOpened.Add(
        this, [](const std::string&) { UIController::Instance()->tutorialHelper->OnOkButton(); });
    if (FtueCupController::Instance()->GetFtueCupRaceIndex() != LessonRace::startAndDrift)
        return;
    StartBoostController::OnStartBoostUpdate.Add(this, &CommandLineRace::HoldThrottle);
    RaceController::OnRaceStart.Add(this, [this] {
        // Both steps are needed: the fed key would otherwise stay down, and a later update could
        // press it again.
        StartBoostController::OnStartBoostUpdate.Remove(this, &CommandLineRace::HoldThrottle);
        Input::FeedKey(Key::Space, false);
    });
}

void CommandLineRace::HoldThrottle(float throttle, bool) {
    constexpr float goodBoost = 0.7f;
    // At 0.65 the key is down, and from 0.7 on it is up until the value falls below that again.
    Input::FeedKey(Key::Space, throttle < goodBoost);
}

Routine CommandLineRace::WatchToTheEnd(bool endsProgram) {
    // The menu comes if the track can't be loaded.
    co_await Until([] { return IsRaceFinished() || LevelManager::Instance()->IsMainMenu(); });
    // A challenge that ran out of time has no podium.
    if (IsRaceFinished() && !RaceController::Instance()->RaceFailed) {
        co_await Seconds(timeAtFinish);
        UIController::Instance()->OnContinueButton();
        co_await Seconds(timeAtPodium);
    }
    if (endsProgram)
        Program::RequestEnd();
}

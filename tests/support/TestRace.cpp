/*
 * Takes a test through a race in stages, each of which runs the engine until the game has reached
 * the next state. The order is `Load`, `Start`, `Finish`, `ShowResults`, since each waits for
 * something that only the one before makes possible. The remaining functions build races, career
 * levels and ghosts, or look up karts.
 */
#include "support/TestRace.h"

#include "engine/assets/Assets.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/ghosts/GhostData.h"
#include "race/ui/UIController.h"
#include "support/EngineTest.h"

namespace {

// Throws when the time is up, so a stage that never comes ends the test with its name instead of
// letting it run on in the wrong state.
void Await(const char* what, const Function<bool()>& condition, double seconds = 15) {
    if (!TestEngine::RunUntil(condition, seconds))
        throw std::runtime_error(fmt::format("waited {} s in vain for {}", seconds, what));
}

} // namespace

RaceRequest TestRace::Short(int bots) {
    return {.trackID = "Test_Loop", .laps = 1, .bots = bots};
}

// Makes a cup with a single level and selects both. An empty cup stands before it, so the chosen
// one has index 1. The level returned is the one in the cup, so a test can still change it.
Ref<CareerLevelDef> TestRace::ChooseCareerLevel() {
    const Ref<CareerCupDef> cup = Assets::Make<CareerCupDef>();
    GameManager::careerLevel = cup->careerLevelDefs.emplace_back(Assets::Make<CareerLevelDef>());
    LevelManager::Instance()->CareerCups = {Assets::Make<CareerCupDef>(), cup};
    LevelManager::selectedCup = cup;
    return GameManager::careerLevel;
}

std::string TestRace::StraightGhost(float seconds) {
    GhostData ghost;
    ghost.trackName = "Test_Loop";
    ghost.totalTime = seconds;
    ghost.lapTimes = {seconds / 2, seconds / 2};
    ghost.timestep = 0.02f;
    ghost.frameInterval = 5;
    ghost.drivezoneScale = {100, 100, 100};
    // One sample per 0.1 seconds matches 5 frames of 0.02. The ghost moves 1 along z each second:
    // for 30 seconds there are 301 samples, from 0 to 30.
    for (int sample = 0; sample <= seconds * 10; ++sample)
        ghost.data.emplace_back().position = {0, 0, sample * 0.1f};
    return GhostDataProcessor::GetJSON(ghost).Text();
}

void TestRace::Load(const RaceRequest& request) {
    if (!StartRace(request))
        throw std::runtime_error("the race was refused");
    AwaitGrid();
}

void TestRace::AwaitGrid() {
    Await("the track", [] { return !LevelManager::Instance()->IsLoading(); });
    // The karts came at the end of that frame, and start in this one.
    TestEngine::Frames();
}

void TestRace::Start() {
    RaceController::Instance()->startHelper.TrySkipIntro();
    Await("the start", [] { return RaceController::Instance()->HasStarted(); });
}

void TestRace::Finish() {
    // The limit grows with the laps: three laps may take 360 seconds.
    constexpr double longestLap = 120;
    const int laps = RaceController::Instance()->LapCount;
    Await("the finish", [] { return State() == RaceState::FINISHED; }, longestLap * laps);
}

void TestRace::ShowResults() {
    UIController::Instance()->OnContinueButton();
    Await("the results", [] { return LevelManager::Instance()->IsResults(); });
}

RaceState TestRace::State() {
    return RaceController::Instance()->raceState;
}

Ref<LapCheck> TestRace::OwnKart() {
    return GameHelper::Instance()->GetPlayer()->Kart()->Get<LapCheck>();
}

std::vector<Ref<LapCheck>> TestRace::Karts() {
    std::vector<Ref<LapCheck>> karts;
    for (const Ref<MultiplayerCar>& car : GameManager::Instance()->MultiplayerCars())
        karts.push_back(car->Get<LapCheck>());
    return karts;
}

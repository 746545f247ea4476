/*
 * Runs a race scene from set-up to exit. Game type and ghosts are chosen through SetGameType and
 * SetupGhosts. The first late frame then mirrors the track if need be, spawns the karts, registers
 * the regular sorting and starts the race behind the loading transition. SortPositions keeps the
 * room's list of karts in race order, which the positions, the progress values in LapCheck and the
 * gap between the first two rely on. The buttons of the interface lead to results, restart or
 * menu.
 */
#include "race/core/GameManager.h"

#include "core/FrameDistributor.h"
#include "engine/assets/TextAsset.h"
#include "engine/describe/Description.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartResetController.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/RoomKeys.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/KartSpawner.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/RaceRehearsal.h"
#include "race/core/TrackMirroringController.h"
#include "race/ghosts/GhostData.h"
#include "race/goals/RaceGoalManager.h"
#include "race/ui/UIController.h"
#include "social/leaderboards/HighscoreItem.h"
#include "social/profile/PlayerNameController.h"
#include "startup/LoadingTransitionController.h"
#include "weapons/core/WeaponManager.h"

#include <algorithm>

namespace {

constexpr int sortInterval = 5;

// A custom race counts as custom even if it is a party race too, since it is tested first.
GameMode OnlineMode() {
    if (CustomRaceHelper::IsCustomRace)
        return GameMode::CUSTOM;
    return GameHelper::Instance()->IsPartyRace() ? GameMode::PARTY : GameMode::LEAGUE;
}

/// By insertion, which is stable, allocates nothing, and has little to do in a field that is nearly in order.
void SortByProgress(std::vector<Ref<LapCheck>>& karts) {
    // Each kart moves forward while it compares as less than the one before it. If only the last
    // two of A, C, B are out of order, a single swap puts them right. Equal karts keep their
    // order, because the test is strictly below 0.
    for (std::size_t next = 1; next < karts.size(); ++next)
        for (std::size_t i = next; i > 0 && LapCheck::Compare(karts[i], karts[i - 1]) < 0; --i)
            std::swap(karts[i], karts[i - 1]);
}

// The list must not be empty, which SortPositions sees to. If the leader isn't a racer, the last
// first progress stays as it was.
void NoteProgress(const std::vector<Ref<LapCheck>>& sorted) {
    if (sorted.front() && sorted.front()->IsRacer())
        LapCheck::firstProgress = sorted.front()->GetRaceProgress();
    for (const Ref<LapCheck>& kart : sorted)
        if (kart && kart->IsMe())
            LapCheck::playerProgress = kart->GetRaceProgress();
}

} // namespace

void GameManager::Describe(Description<GameManager>& d) {
    d.Field("playerNamePrefab", &GameManager::playerNamePrefab);
}

// The career level is dropped for other types, unless a multiplayer career still needs it. A type
// that no branch below names leaves gameMode as it was.
void GameManager::SetGameType(GameType type) {
    gameType = type;
    if (!IsCareerLevel(type) && !RaceGoalManager::Instance()->IsMultiplayerCareer())
        careerLevel = {};
    if (type == GameType::SINGLE_PLAYER || IsCareerLevel(type))
        gameMode = GameMode::CAREER;
    else if (type == GameType::TIME_TRIAL)
        gameMode = GameMode::TIMETRIAL;
    else if (type == GameType::GHOST)
        gameMode = GameMode::VIEW_GHOST;
    else if (type == GameType::MULTIPLAYER)
        gameMode = OnlineMode();
}

// Starts from an empty list and adds one ghost at most. A career level's own ghost comes before
// anything set for a time trial.
void GameManager::SetupGhosts() {
    ghosts.clear();
    if (IsCareerLevel(gameType) && careerLevel && !careerLevel->ghosts.empty()) {
        ghosts.push_back(GhostDataProcessor::GetGhost(careerLevel->ghosts.front()->Text()));
    } else if (gameType == GameType::TIME_TRIAL || gameType == GameType::GHOST) {
        if (firstTimeGhostWatchTest && firstTimeGhostDataTest) {
            ghosts.push_back(std::make_shared<HighscoreItem>());
            // The exchange empties the stored data, and the flag is cleared below, so this ghost
            // is raced only once.
            ghosts.back()->Metadata = *std::exchange(firstTimeGhostDataTest, {});
            firstTimeGhostWatchTest = false;
        } else if (timeTrialData && timeTrialData->HasMetadata()) {
            ghosts.push_back(timeTrialData);
        }
    }
    // Dropped whether it was used or not, so that it can't turn up as the ghost of a later race.
    timeTrialData = nullptr;
    Log::Info(fmt::format("ghosts setup for race: {}", ghosts.size()));
}

// Any one source is enough: the career level, the level manager in an online race, or the room's
// setting in a custom race, which counts as off when the room doesn't have it.
bool GameManager::IsTrackMirrored() {
    const bool isCareer = IsCareerLevel(gameType) || RaceGoalManager::Instance()->IsMultiplayerCareer();
    if (isCareer && careerLevel && careerLevel->mirroredTrack)
        return true;
    if (IsOnline() && LevelManager::Instance()->IsMirrored())
        return true;
    return CustomRaceHelper::IsCustomRace && GameHelper::Instance()->GetRoom()->DataInt(RoomKeys::mirroredMode, 0) == 1;
}

// Multiplayer races are locked throughout, races of the FTUE cup only until they are finished.
bool GameManager::IsRestartLocked() {
    if (gameType == GameType::MULTIPLAYER)
        return true;
    return FtueCupController::Instance()->IsFtueCupRace() &&
           RaceController::Instance()->raceState != RaceState::FINISHED;
}

void GameManager::OnCreate() {
    instance = this;
    // Until the first sort they would tell of the last race.
    sortedKarts.clear();
    LapCheck::firstProgress = LapCheck::playerProgress = 0;
    UIController::OnRaceFinishedButton.Add(this, &GameManager::ShowResults);
    UIController::OnRestartButton.Add(this, &GameManager::OnRestartButton);
    UIController::OnExitButton.Add(this, &GameManager::OnExitButton);
}

// In the first late frame everything else in the scene has started.
void GameManager::OnLateFrame() {
    // Cleared first: whatever goes wrong in the set-up, the karts must not be spawned again in the next frame.
    if (std::exchange(prepare, false))
        PrepareRace();
    if (IsOnline())
        for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers())
            member->Update(Time::Delta());
}

void GameManager::PrepareRace() {
    // Set before the karts are spawned, so that the track is already marked as mirrored when they
    // appear.
    if (IsTrackMirrored())
        TrackMirroringController::Instance()->mirrored = true;
    SpawnCars();
    FrameDistributor::Instance()->AddLateUpdateMethod(this, &GameManager::SortPositions, sortInterval);
    // The transition is given the routine to wait for, and the race is only initialised once the
    // rehearsal in it has ended.
    LoadingTransitionController::Instance()->StayFor(Start(BeginRace()));
}

Routine GameManager::BeginRace() {
    co_await RaceRehearsal::Run();
    Get<RaceController>()->InitRace();
}

void GameManager::SpawnCars() {
    multiplayerCars = KartSpawner(playerNamePrefab).SpawnAll();
}

void GameManager::SortPositions() {
    // Sorts its own copy and writes it back below, so that others who read the room's list find it
    // in race order as well.
    sortedKarts = GameHelper::Instance()->Karts();
    if (sortedKarts.empty()) {
        // The room is made anew for the next race while this one is still fading out.
        if (!LevelManager::Instance()->IsLoading())
            Log::Error("SortPositions: no sortedKarts");
        return;
    }
    SortByProgress(sortedKarts);
    GameHelper::Instance()->Karts() = sortedKarts;
    // When a ghost is only being watched, the shared progress values stay at the 0 that OnCreate
    // gave them.
    if (gameType != GameType::GHOST)
        NoteProgress(sortedKarts);
    // Positions count from 0 for the leader. An empty entry is skipped but still uses up its
    // position.
    for (int position = 0; position < std::ssize(sortedKarts); ++position)
        if (const Ref<LapCheck>& kart = sortedKarts[position])
            kart->UpdatePosition(position);
}

void GameManager::StartEngines() {
    for (const Ref<LapCheck>& kart : GameHelper::Instance()->Karts())
        if (kart)
            kart->Get<KartPhysicsController>()->StartEngine();
}

// Relies on the order that SortPositions wrote back, where index 1 is the second kart. With fewer
// than two karts the distance is 0.
float GameManager::GetDistanceBetweenFirstAndSecond() const {
    const std::vector<Ref<LapCheck>>& karts = GameHelper::Instance()->Karts();
    return karts.size() < 2 ? 0 : karts[1]->GetDistanceToFirst();
}

// Entries whose car is gone are removed on each call, so callers can use every car in the list
// without a test.
const std::vector<Ref<MultiplayerCar>>& GameManager::MultiplayerCars() {
    std::erase_if(multiplayerCars, [](const Ref<MultiplayerCar>& car) { return !car; });
    return multiplayerCars;
}

void GameManager::ShowResults() {
    // The results are requested first. The cars and name tags of this scene are then hidden, not
    // destroyed, and the weapon items are cleared.
    LevelManager::Instance()->LoadResults();
    for (const Ref<MultiplayerCar>& car : MultiplayerCars())
        car->object->SetActive(false);
    for (const Ref<PlayerNameController>& nameTag : Scenes::FindAll<PlayerNameController>())
        nameTag->object->SetActive(false);
    WeaponManager::Instance()->ClearAllItems(false);
}

void GameManager::Restart() {
    LevelManager::Instance()->Reload();
}

void GameManager::BackToMenu() {
    LevelManager::Instance()->LoadMenu();
}

// Where a restart is locked, the same button puts the player's own kart back on the track instead,
// which leaves the race running for everyone.
void GameManager::OnRestartButton() {
    if (!IsRestartLocked())
        Restart();
    else if (const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart())
        kart->Get<KartResetController>()->ResetToTrack();
    else
        Log::Error("player is null!");
}

void GameManager::OnExitButton() {
    GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
    BackToMenu();
}

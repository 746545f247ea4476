#pragma once

#include "engine/scene/Component.h"
#include "race/core/GameType.h"

#include <memory>
#include <optional>
#include <string>

class CareerLevelDef;
class HighscoreItem;
class LapCheck;
class MultiplayerCar;

/// Turns a freshly loaded track into a race, keeps the karts in order, and answers the race display's buttons.
/// Its static fields say what kind of race this is, and outlive it.
class GameManager : public Component {
public:
    static void Describe(Description<GameManager>& d);
    static const Ref<GameManager>& Instance() { return instance; }

    static bool IsOnline() { return gameType == GameType::MULTIPLAYER; }
    static void SetGameType(GameType type);
    /// Fills `ghosts` for the next offline race.
    static void SetupGhosts();
    /// The player sees the track with left and right exchanged.
    static bool IsTrackMirrored();
    /// The restart button only puts the kart back on the track, since this race can't be begun again now.
    static bool IsRestartLocked();

    void OnCreate() override;
    void OnLateFrame() override;

    void SpawnCars();
    void SortPositions();
    void StartEngines();
    /// Metres along the track.
    float GetDistanceBetweenFirstAndSecond() const;
    /// In the order of spawning, without those that are gone.
    const std::vector<Ref<MultiplayerCar>>& MultiplayerCars();

    void ShowResults();
    void Restart();
    void BackToMenu();

    static inline GameType gameType = GameType::SINGLE_PLAYER;
    static inline GameMode gameMode = GameMode::LEAGUE;
    static inline Ref<CareerLevelDef> careerLevel;
    /// The entry whose ghost the next time trial or ghost viewing races.
    static inline std::shared_ptr<HighscoreItem> timeTrialData;
    static inline std::vector<std::shared_ptr<HighscoreItem>> ghosts;
    static inline std::string playerName = "Player";
    /// From the leader back, as of the last sort.
    static inline std::vector<Ref<LapCheck>> sortedKarts;
    /// A developer's ghost that the next time trial races once, in place of `timeTrialData`.
    static inline bool firstTimeGhostWatchTest = false;
    static inline std::optional<std::string> firstTimeGhostDataTest;

    Ref<SceneObject> playerNamePrefab;

private:
    void PrepareRace();
    Routine BeginRace();
    void OnRestartButton();
    void OnExitButton();

    static inline Ref<GameManager> instance;

    bool prepare = true;
    std::vector<Ref<MultiplayerCar>> multiplayerCars;
};

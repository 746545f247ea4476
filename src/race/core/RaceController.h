#pragma once

#include "core/SingletonBehaviour.h"
#include "net/room/RPCHelper.h"
#include "race/core/GameType.h"
#include "race/core/RaceStartHelper.h"

#include <memory>
#include <optional>

class LapCheck;
class Player;
class RaceIntroController;

enum class RaceState { WAITING_FOR_PLAYERS, STARTING, RACE, WAITING_FOR_RESULTS, FINISHED };

/// The state of the running race: it waits for the start time, counts down, runs the clock, publishes the times of
/// the karts that are driven here, and ends when the room's results are complete or a challenge's time is up.
class RaceController : public SingletonBehaviour<RaceController> {
public:
    static void Describe(Description<RaceController>& d);
    /// "Scene: X, RaceState: Y", for lines in the log that tell where something went wrong.
    static std::string Whereabouts();

    /// The player's hands are on the kart: from the countdown to the finish, unless a popup lies over the race.
    static bool IsDriving();

    bool DontDestroy() const override { return false; }
    void OnAwake() override;
    void OnFrame() override;

    void InitRace();
    void StartRace();
    void EndRace();
    void FailRace();
    bool HasStarted() const { return raceState > RaceState::STARTING; }
    /// The player has dressed the kart before the first race, which held the countdown back.
    void OnCustomizationDone();

    float GetElapsedTime() const { return elapsedTime; }
    /// Seconds left in a challenge.
    float GetChallengeTime() const { return challengeStartTime + collectedTime - elapsedTime; }
    /// `count` is seconds in a challenge, and fixed steps in a drift challenge.
    void AddChallengeTime(float count, GameType type);
    void ClearChallengeTimes(float startTime);
    /// Seconds that the player has left once somebody else has finished; -1 before, and when the player isn't racing.
    float RaceTimeLeft() const;

    /// Publishes a kart's lap times and its total, which is 0 while it is racing.
    void SendTime(const LapCheck& lapCheck, std::optional<float> overrideTime = {});
    void PodiumButton();
    void PlayerEnterPodium(const RPCHelper::Arguments& arguments);

    /// In every frame before the countdown.
    static inline Event<> OnWaitingForPlayers;
    static inline Event<> OnCountdownStart;
    static inline Event<> OnRaceStart;
    static inline Event<> OnRaceEnd;
    static inline Event<> OnRaceFailed;
    /// With the seconds that a challenge gained.
    static inline Event<float> OnTimeAdded;

    RaceState raceState = RaceState::WAITING_FOR_PLAYERS;
    bool RaceFailed = false;
    bool HasPlayerCrossedStartLine = false;
    int LapCount = 2;
    RaceStartHelper startHelper;
    float waitingForResultsTimeout = 30;

private:
    void SetUpLaps();
    void UpdateStart();
    void UpdateClock();
    void UpdateWaitForResults();

    void OnPlayerFinished(Ref<LapCheck> lapCheck);
    void OnPlayerCrossFinishLine(Ref<LapCheck> lapCheck);
    void OnPlayerDataChanged(std::shared_ptr<Player> player);
    void OnPlayerLeft(std::shared_ptr<Player> player);

    Ref<RaceIntroController> raceIntro;
    float elapsedTime = 0;
    float challengeStartTime = 0;
    float collectedTime = 0;
    /// On the server's clock; 0 until somebody has finished.
    double firstFinishTime = 0;
    float limit = 15;
    /// Set while the player waits for results that are not yet overdue.
    std::optional<double> ownFinishTime;
    bool isStarting = false;
    bool countdownStarted = false;
};

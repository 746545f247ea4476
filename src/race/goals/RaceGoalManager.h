#pragma once

#include "core/SingletonBehaviour.h"
#include "race/goals/CareerCache.h"
#include "race/goals/GoalStates.h"

#include <cstdint>
#include <map>
#include <optional>

class CareerGoalDef;
class CareerLevelDef;
class GhostPlayer;
enum class CareerGoalType;

/// Judges a career race by the goals of its level, keeps the medals on this device and on the server, and answers
/// how far the career has come. Cups and their levels ("tracks") are counted from 0.
class RaceGoalManager : public SingletonBehaviour<RaceGoalManager> {
public:
    void OnAwake() override;

    /// The running race is a level of the career, raced offline or online.
    bool CheckForCareerRace() const;
    /// Judges the race that has just finished, and stores its medals.
    void CareerRaceEnd();
    static bool HasFinishedFirstRace();

    /// These ask about the race that has just been run. A goal that the level doesn't have is never met.
    bool IsRaceGoalMet() const;
    bool IsRaceExtraGoal1Met() const;
    bool CheckGoalSuccess(const Ref<CareerGoalDef>& goal) const;
    /// What the race has counted towards a goal; nothing for a goal that only the finish decides.
    std::optional<int> GetGoalProgress(const CareerGoalDef& goal) const;
    /// The medals that the last judged race has earned, whether or not they were won before.
    GoalStates GetLastRaceGoals() const { return GoalStatesOf(lastRaceBits); }

    int GetCareerBits(int cup, int track) const { return careerCache.BitsOf(cup, track); }
    GoalStates GetGoalStates(int cup, int track) const { return GoalStatesOf(GetCareerBits(cup, track)); }
    /// `primaryMedals` is told how many of them are for race goals.
    int GetCupCollectedMedals(int cupIndex, int* primaryMedals = nullptr) const;
    int GetTotalCupMedals(int cupIndex) const;

    /// These leave out the secret cups: nobody can go back there for a medal that was missed.
    int GetTotalMedalsCollected() const;
    int GetPrimaryGoalsCompleted() const;
    int GetSecondaryGoalsCompleted() const { return GetTotalMedalsCollected() - GetPrimaryGoalsCompleted(); }
    int GetTotalCareerMedals() const;
    int GetCareerLevelCount() const;

    void SetMultiplayerCareer(bool isCareer) { isMultiplayerCareer = isCareer; }
    bool IsMultiplayerCareer() const { return isMultiplayerCareer; }
    /// The ghost that a goal may ask the player to beat.
    void SetGhostPlayer(Ref<GhostPlayer> player) { ghost = std::move(player); }
    /// Nothing in a race without one.
    std::optional<float> GetGhostTime() const;

    /// With the level's id.
    static inline Event<int> OnCareerRaceStart, OnCareerRaceEnd;

private:
    /// Cup and track.
    using LevelPlace = std::pair<int, int>;

    void OnRaceStart();
    void OnMatchmakingDisconnected();
    void OnLogin(bool success);
    bool HasBeatenGhost() const;
    int JudgeRace(const CareerLevelDef& level) const;
    void SetCareerBits(int cup, int track, int bits);
    void SyncCareerData(std::vector<LevelPlace> uploaded);

    CareerCache careerCache;
    /// The coming or running online race is a level of the career.
    bool isMultiplayerCareer = false;
    /// The search lets go of its connection once it has found a match, and that ends nothing.
    bool ignoreNextMatchmakingDisconnect = false;

    Ref<SceneObject> playerKart;
    Ref<GhostPlayer> ghost;
    int lastRaceBits = 0;
    /// The counts by which the race was judged. The kart drives on afterwards, and goes on collecting.
    std::map<CareerGoalType, std::optional<int>> judgedProgress;
};

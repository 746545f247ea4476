#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "kart/track/MySplineResult.h"

#include <memory>
#include <optional>
#include <string>

class KartPhysicsHelper;
class MultiplayerCar;
class Player;
class RespawnPreventionAreas;
class ShortcutDef;
class SplineSampler;

/// Follows its kart round the track: the place within the lap by the main spline, whole laps by the ring of
/// checkpoints, lap times, the finish and the position in the field.
class LapCheck : public Component {
public:
    struct LapDef {
        float GetLapTime() const { return static_cast<float>(lapEnd - lapStart); }
        float GetCurrentTime() const;

        double lapStart = 0;
        double lapEnd = 0;
    };

    struct PlayerResult {
        bool finished = false;
        float totalTime = 0;
        std::vector<LapDef> completedLaps;
    };

    static void Describe(Description<LapCheck>& d);
    /// Negative when `a` is ahead. Ghosts, missing karts and karts whose progress is no number are last, and equal.
    static int Compare(const Ref<LapCheck>& a, const Ref<LapCheck>& b);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// The kart's room member; empty for a kart that belongs to nobody.
    std::shared_ptr<Player> GetPlayer() const;
    /// The kart of the person at this device.
    bool IsMe() const;
    /// Driven on this device.
    bool IsLocal() const;
    /// It has a member, and that is no ghost.
    bool IsRacer() const;

    /// Laps, with their fraction: a little below 0 on the grid.
    float GetRaceProgress() const { return static_cast<float>(GetCompletedLaps()) + previousValue; }
    /// From 0 at the start to 1 at the finish.
    float GetRaceProgressT() const;
    // Metres along the track; distances are negative for a kart that is ahead.
    float GetRaceProgressInSplineLength() const { return GetRaceProgress() * splineLength; }
    float GetMissingProgressInSplineLength() const { return GetDistanceToGoal(); }
    float GetDistanceToGoal() const;
    float GetDistanceToFirst() const { return (firstProgress - GetRaceProgress()) * splineLength; }
    float GetDistanceToPlayer() const { return (playerProgress - GetRaceProgress()) * splineLength; }
    /// From -1, `range` metres ahead of the player, to 1, as far behind.
    float GetAIRubberbandMultiplier(float range) const;
    /// From 0 for the leader to 1, `range` laps behind.
    float GetRubberbandMultiplier(float range) const;

    int GetCompletedLaps() const;
    /// Nothing before the start.
    const std::optional<LapDef>& GetCurrentLap() const { return currentLap; }
    bool IsFinalLap() const;
    const std::vector<LapDef>& GetLaps() const { return playerResult.completedLaps; }
    /// Of the completed laps.
    float GetTotalTime() const;
    float GetCurrentTotalTime() const;
    const PlayerResult& GetPlayerResult() const { return playerResult; }

    /// From 0; -1 before the first sort.
    int GetCurrentPosition() const { return currentPosition; }
    /// Among the first three, and not the last.
    bool IsOnPodium() const;
    void UpdatePosition(int newPosition);
    int PositionOnLapStart() const { return positionOnLapStart; }
    /// How often the player gained places; other karts don't count them.
    int Overtakes() const { return overtakes; }

    const MySplineResult& GetSplineData() const { return result; }
    /// The point of the main spline nearest to `position` between two fractions, which may reach over the line.
    MySplineResult GetSplinePosition(float min, float max, Vec3 position) const;
    /// Where a reset puts the kart.
    MySplineResult GetRespawnResult() const;
    bool OnShortcut() const { return static_cast<bool>(currentShortcut); }
    const Ref<ShortcutDef>& CurrentShortcut() const { return currentShortcut; }

    static inline Event<Ref<LapCheck>> OnFinishedLap;
    static inline Event<Ref<LapCheck>> OnPlayerFinished;
    static inline Event<Ref<LapCheck>> OnOwnPlayerFinished;
    /// The line was crossed without ending a lap, as when leaving the grid.
    static inline Event<Ref<LapCheck>> OnPlayerCrossFinishLine;
    /// As `OnPositionChanged`, for the player's kart.
    static inline Event<int, int> OnOwnPositionChanged;
    /// These two tell how a player's very first race goes: "lap.checkpoint", and the seconds of the first lap.
    static inline Event<std::string> CrossedCheckpoint;
    static inline Event<float> FinishedFirstLap;
    /// The race progress of the leader and of the player, as of the last sort.
    static inline float firstProgress = 0;
    static inline float playerProgress = 0;

    /// The new position, from 1, and the places gained.
    Event<int, int> OnPositionChanged;
    Ref<SplineSampler> splineSampler;
    Ref<MultiplayerCar> multiplayerCar;
    Ref<KartPhysicsHelper> physicsHelper;
    /// The kart's place on the main spline.
    MySplineResult result;
    int TargetCheckpoint = 1;
    float splineLength = 0;
    /// How far along the spline the kart is looked for, in metres either way from where it was.
    float splineMaxDistance = 20;

private:
    void UpdateSpline();
    void FollowShortcut(Vec3 position);
    void PassCheckpoint(const Ref<SceneObject>& checkpoint);
    void ReportFirstRace(int nextTarget);
    void OnRaceStart();
    void OnStartLap();
    void OnLapEnd();
    void CheckFinish();
    void UpdateRaceProgress();
    void OnPlayerDataChanged(std::shared_ptr<Player> player);

    std::vector<Ref<ShortcutDef>> shortcuts;
    Ref<RespawnPreventionAreas> respawnPreventionAreas;
    Ref<ShortcutDef> currentShortcut;
    bool splineInit = false;
    /// The fraction of the lap; a little below 0 or above 1 where spline and checkpoints disagree about the line.
    float previousValue = 0;

    PlayerResult playerResult;
    std::optional<LapDef> currentLap;
    /// As another device tells them.
    int cachedCompletedLaps = 0;
    int currentPosition = -1;
    int positionOnLapStart = -1;
    int overtakes = 0;

    bool isFirstFTUErace = false;
    /// The checkpoint that the kart rolled into while the camera flew it back.
    Ref<Collider> enteredDuringReset;
    int FTUElap = 1;
};

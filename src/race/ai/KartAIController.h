#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "race/ai/AIAttraction.h"
#include "race/ai/AIAvoidance.h"
#include "race/ai/AIDef.h"
#include "race/ai/AIRoute.h"

class DamageController;
class DriftController;
class DrivingLaneController;
class KartBatteryController;
class KartBoostController;
class KartPhysicsSettings;
class LapCheck;
class WeaponAIController;
class WeaponController;

/// The computer driver that every kart carries. While it is active it aims at a point ahead on its lane, lets pick-ups,
/// karts and obstacles bend that aim, and steers and drifts towards it. It drives the player's kart after the finish.
class KartAIController : public Component {
public:
    static void Describe(Description<KartAIController>& d);

    void OnCreate() override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnLateFrame() override;

    /// Nothing stands for a driver of random skills. It takes effect with the next activation.
    void SetAIDef(Ref<AIDef> definition);
    void SetDynamicBot(float difficulty, float difficultyVariance, float upgrades, float speedMultiplier);
    void UpdateBotSpeedMultiplier(float multiplier);
    /// Without a definition, an `overrideRandom` of 0 or more says how readily it drifts.
    void ActivateAI(bool activate, float overrideRandom = -1);
    void SetUseShortcut(bool use) { route.SetUseShortcut(use); }
    void SetRaycastInterval(int interval);

    bool IsAIActive() const { return aiActive; }
    const Ref<AIDef>& GetAIDef() const { return aiDef; }
    float GetItemDifficulty() const { return aiDef ? aiDef->itemDifficulty : 0; }
    /// How sharply the road ahead bends, in degrees.
    float RoadAngle() const { return roadAngle; }
    bool OnShortcut() const { return route.OnShortcut(); }
    float DistToClosestShortcut() const { return route.DistToClosestShortcut(); }
    bool IsDodging() const { return avoidance.IsDodging(); }
    /// The steering that the kart and its driver show: calmer than the real one.
    float FakeSteering() const { return fakeSteering; }

    /// From the sine of the angle between heading and aim to how hard it steers.
    Curve steeringCurve;
    LayerMask obstacleLayer;

    /// The definition then only says how to drive, and leaves the kart as it is.
    bool keepsKartStats = false;

private:
    void SetSkills(float overrideRandom);
    void InitFollow();
    void UpdateValues();
    void CheckShortcuts();
    bool CheckStuck();
    Vec3 GetAimPosition();
    Vec3 LaneOf(const MySplineResult& result) const;
    Vec3 CheckAttractors(Vec3 aim);
    int UpdateSteering(Vec3 aim);
    void UpdateTightFollow(Vec3 aim);
    void UpdateManualDrift(int direction);
    void UpdateFakeSteering();
    void UpdateRubberband();

    void OnRaceStart();
    void OnRaceEnd() { ActivateAI(true); }
    void OnPlayerFinished(Ref<LapCheck> finisher);
    void OnPositionChanged(int position, int change);

    Ref<AIDef> aiDef;
    Ref<KartPhysicsController> kartPhysics;
    Ref<KartPhysicsSettings> physicsSettings;
    Ref<DriftController> driftController;
    Ref<KartBoostController> boostController;
    Ref<KartBatteryController> battery;
    Ref<WeaponController> weaponController;
    Ref<WeaponAIController> weaponAI;
    Ref<DamageController> damageController;
    Ref<LapCheck> lapCheck;
    Ref<DrivingLaneController> laneController;

    bool aiActive = false;
    bool initFollow = false;
    bool init = false;
    AIView view;
    AIRoute route;
    AIAttraction attraction;
    AIAvoidance avoidance;
    float roadAngle = 0;
    Vec3 previousPosition;
    float samePosTimer = 0;

    /// The road angles above which it begins a drift and below which it ends one.
    float driftStartSensitivity = 0;
    float driftEndSensitivity = 0;
    /// It lets go at the best moment in those drifts whose lot is below the sensitivity.
    float bestBoostSensitivity = 0;
    float bestBoostProbability = 0;

    float previousInputValue = 0;
    float fakeSteering = 0;
    float fakeSteerTimer = 0;
    float fakeDriftDir = 0;
};

#pragma once

#include "engine/scene/Component.h"

class AudioSource;
class DriftController;
class EngineSound;
class KartBoostController;
class KartPhysicsController;
class KartPhysicsSettings;
class MultiplayerCar;

/// Turns how a kart drives into its engine's revs and its tyres' squeal, as loud as it is near the player.
class KartSoundController : public Component {
public:
    static void Describe(Description<KartSoundController>& d);

    void OnStart() override;
    void OnDisable() override;
    void ManualLateUpdate();
    void UpdateVolumeBasedOnDistance();

private:
    /// From 0 to about 1.
    float AdvanceEffort();
    bool IsPlayers() const;
    void OnDriftStay(float sidewaysSpeed);
    void OnDriftEnd(bool normalEnd);

    static inline int updateDistCounter = 0;

    float minRPM = 3000, maxRPM = 8500;
    float offsetIntensity = 0.02f, offsetSpeed = 5;
    int updateInterval = 2;
    Ref<AudioSource> driftSource;

    /// The slow rise at a steady speed, which a clear slowdown from `highestT` ends.
    float baseIncrease = 0;
    float highestT = 0;
    float offsetTimer = 0;
    float volumeMultiplier = 0;
    int updateDistribution = 0;

    Ref<EngineSound> engineSound;
    Ref<KartPhysicsController> kartPhysics;
    Ref<KartPhysicsSettings> physicsSettings;
    Ref<DriftController> drift;
    Ref<KartBoostController> boosts;
    Ref<MultiplayerCar> multiplayerCar;
    Ref<Transform> playerKart;
};

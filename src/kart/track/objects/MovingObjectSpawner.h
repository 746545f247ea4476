#pragma once

#include "engine/base/Random.h"
#include "kart/track/MySplineFollower.h"

/// On an obstacle's carrier: spins the obstacle, by degrees a frame.
class MovingObject : public Component {
public:
    static void Describe(Description<MovingObject>& d);

    void OnFrame() override;

    Ref<SceneObject> TargetObject;
    float RotateX = 0, RotateY = 0, RotateZ = 0;
};

/// Releases obstacles one after another along a spline. Its delays are drawn alike on every client of a race.
class MovingObjectSpawner : public Component {
public:
    enum class SpawnMode { FixedDelay, VariedDelay, Manual };

    static void Describe(Description<MovingObjectSpawner>& d);
    /// The generator that all clients of the race share.
    static Random RoomRandomizer();

    void OnStart() override;
    void OnFrame() override;

    void EnableSpawns() { doSpawn = true; }
    void DisableSpawns() { doSpawn = false; }
    /// Nothing happens while the next one is still on its way.
    void StartNextObject();
    bool CanStartObjectAtIndex(int index) const { return movingObjects.at(index)->IsStopped(); }
    void StartObjectByIndex(int index) { movingObjects.at(index)->Resume(); }
    void ResetObjectByIndex(int index) { movingObjects.at(index)->Reset(); }
    void ResetLastObject();

private:
    Ref<MySplineFollower> CreateCarrier() const;
    void MakeHazard(SceneObject& obstacle) const;
    float NextDelay();

    Ref<SceneObject> helperObject;
    Ref<SplineSampler> sampler;
    Ref<SceneObject> movingObject;
    int simultaneousObjects = 3;
    bool isHazard = true;
    float speed = 25;
    MySplineFollower::FollowMode splineFollowMode = MySplineFollower::FollowMode::Once;
    bool autoReset = false;
    bool autoRestart = false;
    SpawnMode spawnMode = SpawnMode::FixedDelay;
    bool startEnabled = true;
    float minStartDelay = 2, maxStartDelay = 5;
    bool scaleObject = false;
    float scaleMultiplier = 1;
    float verticalOffset = 0;
    bool rotateAlongSpline = true;
    bool autoRotateObject = false;
    float rotateX = 0, rotateY = 0, rotateZ = 0;

    std::vector<Ref<MySplineFollower>> movingObjects;
    /// The delay before the next release, once it has been drawn.
    std::optional<float> threshold;
    int spawnIndex = 0;
    float timer = 0;
    bool doSpawn = false;
    Random randomizer{0};
};

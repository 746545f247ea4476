#pragma once

#include "engine/base/Random.h"
#include "engine/scene/Component.h"

class MovingObjectSpawner;

/// Lets one of several spawners release its next obstacle, at even intervals and alike on every client of a race.
class MovingObjectMultiSpawnerController : public Component {
public:
    /// `SemiRandom` never takes the same spawner twice in a row.
    enum class TriggerMode { Sequential, Random, SemiRandom };

    static void Describe(Description<MovingObjectMultiSpawnerController>& d);

    void OnStart() override;
    void OnFrame() override;

    void EnableSpawns() { spawning = true; }
    void DisableSpawns() { spawning = false; }

private:
    int ChooseSpawner();

    std::vector<Ref<MovingObjectSpawner>> spawners;
    bool EnableOnRaceStart = true;
    float triggerDelay = 5;
    TriggerMode triggerMode = TriggerMode::Sequential;

    bool spawning = false;
    float timer = 0;
    int nextSpawnerIndex = 0;
    Random randomizer{0};
};

#pragma once

#include "engine/scene/Component.h"

/// The starting grid: its children, from the pole position back.
class SpawnManager : public Component {
public:
    static void Describe(Description<SpawnManager>& d);
    static const Ref<SpawnManager>& Instance() { return instance; }

    void OnCreate() override { instance = this; }
    void OnStart() override { GetSpawnPoints(); }

    /// Slots beyond the grid share its last point. Races against the clock have one point for all.
    Ref<Transform> GetSpawnPoint(int index);
    const std::vector<Ref<Transform>>& GetSpawnPoints();

    /// Midway between the first two points unless it is set.
    Ref<Transform> timeTrialSpawn;

private:
    static inline Ref<SpawnManager> instance;

    std::vector<Ref<Transform>> spawnPoints;
};

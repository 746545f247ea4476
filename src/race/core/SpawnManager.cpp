#include "race/core/SpawnManager.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "race/core/GameManager.h"

void SpawnManager::Describe(Description<SpawnManager>& d) {
    d.Field("timeTrialSpawn", &SpawnManager::timeTrialSpawn);
}

Ref<Transform> SpawnManager::GetSpawnPoint(int index) {
    const std::vector<Ref<Transform>>& points = GetSpawnPoints();
    if (GameManager::gameType == GameType::TIME_TRIAL || IsChallenge(GameManager::gameType) || points.empty())
        return timeTrialSpawn;
    return points[Clamp(index, 0, static_cast<int>(points.size()) - 1)];
}

const std::vector<Ref<Transform>>& SpawnManager::GetSpawnPoints() {
    if (!spawnPoints.empty())
        return spawnPoints;
    for (const SceneObject* child : object->ChildView())
        spawnPoints.push_back(child->transform);
    if (!timeTrialSpawn && spawnPoints.size() >= 2) {
        timeTrialSpawn = SceneObject::CreateEmpty("TimeTrialSpawn", object)->transform;
        timeTrialSpawn->SetPose(Lerp(spawnPoints[0]->Position(), spawnPoints[1]->Position(), 0.5f),
                                spawnPoints[0]->Rotation());
    }
    return spawnPoints;
}

/*
 * Keeps the object's children as a ring of checkpoints and tells whether a kart has reached the
 * one it is due at.
 */
#include "race/core/CheckpointManager.h"

#include "engine/scene/SceneObject.h"

void CheckpointManager::OnCreate() {
    instance = this;
    checkpoints = object->Children();
}

int CheckpointManager::CheckCheckpoint(const Ref<SceneObject>& checkpoint, int target) const {
    const int count = static_cast<int>(checkpoints.size());
    target = Clamp(target, 0, count - 1);
    // With four checkpoints, reaching target 3 gives 0 again. An empty ring gives -1 before
    // anything is indexed.
    return count > 0 && checkpoints[target] == checkpoint ? (target + 1) % count : -1;
}

bool CheckpointManager::IsFirstCheckpoint(const Ref<SceneObject>& checkpoint) const {
    return !checkpoints.empty() && checkpoints.front() == checkpoint;
}

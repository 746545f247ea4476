#pragma once

#include "engine/scene/Component.h"

/// The track's ring of checkpoints: its children in driving order, the start and finish line first.
class CheckpointManager : public Component {
public:
    static const Ref<CheckpointManager>& Instance() { return instance; }

    void OnCreate() override;

    /// The next target if `checkpoint` is the one at `target`, else -1.
    int CheckCheckpoint(const Ref<SceneObject>& checkpoint, int target) const;
    bool IsFirstCheckpoint(const Ref<SceneObject>& checkpoint) const;

    std::vector<Ref<SceneObject>> checkpoints;

private:
    static inline Ref<CheckpointManager> instance;
};

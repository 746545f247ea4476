#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <vector>

class KartPhysicsHelper;

/// Steps all karts of a race in one fixed order, and lets them bump into each other. One in each race scene.
class KartCollisionManager : public Component {
public:
    void OnCreate() override;
    void OnFixedStep() override;

    static void ToggleCollision() { useCollision = !useCollision; }

    static inline bool useCollision = true;
    static Event<> OnCurrentPlayerCollision;

private:
    void CollectKarts();
    void ResolveBumps();

    std::vector<Ref<KartPhysicsHelper>> karts;
};

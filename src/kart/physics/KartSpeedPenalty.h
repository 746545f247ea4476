#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

class KartPhysicsController;

/// Base of effects that lower a kart's top speed for a while. It is added to the kart and handed to
/// KartPhysicsController::AddSpeedPenalty, which destroys it when it raises OnPenaltyEnd.
class KartSpeedPenalty : public Component {
public:
    virtual void StartEffect(Ref<KartPhysicsController> kart) = 0;

    float CurrentSpeedMultiplier() const { return speedMultiplier; }

    Event<Ref<KartSpeedPenalty>> OnPenaltyEnd;

protected:
    float speedMultiplier = 1;
};

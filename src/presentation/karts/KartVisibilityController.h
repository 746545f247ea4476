#pragma once

#include "engine/scene/Component.h"

class KartPhysicsHelper;

/// Sits on the renderer of a kart's body and tells whether it is on screen and how far it is from the player's kart,
/// so that hidden and distant karts can skip what is only seen.
class KartVisibilityController : public Component {
public:
    /// From here on tyres and struts stand still during a race.
    static constexpr float detailDistance = 50;

    void OnStart() override;
    void OnVisible() override { isVisible = true; }
    void OnInvisible() override { isVisible = false; }

    bool IsVisible() const { return isVisible; }
    float GetDistance() const { return playerDistance; }
    void UpdateDistanceToPlayer();

    bool isVisible = false;
    float playerDistance = 0;

private:
    Ref<KartPhysicsHelper> localPlayerPhysicsHelper;
    Ref<KartPhysicsHelper> physicsHelper;
};

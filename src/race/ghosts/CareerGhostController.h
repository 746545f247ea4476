#pragma once

#include "engine/scene/Component.h"
#include "race/ghosts/GhostLook.h"

class Renderer;

/// Hides the ghost of a career race until the player leads by far, and then fades it in as somebody to chase.
class CareerGhostController : public Component {
public:
    void Set(GhostLook ghostLook);

    void OnStart() override;
    void OnLateFrame() override;

    float ghostFadeInTime = 1;
    /// The lead, in metres, that calls the ghost.
    float activateDistanceToSecond = 50;

private:
    void OnPositionChanged(int position, int) { playerPosition = position; }
    bool IsPlayerFarAhead() const;
    void SetShown(bool shown);
    void ActivateGhost();
    void FadeIn();

    GhostLook look;
    std::vector<Ref<Renderer>> renderers;
    Ref<SceneObject> playerKart;
    Ref<SceneObject> namePlate;
    int playerPosition = 6;

    bool init = false;
    float initTimer = 0;
    bool ghostFadeIn = false;
    float ghostFadeInTimer = 0;
    /// The opacity that it fades in to.
    float alpha = 0;
};

#pragma once

#include "engine/scene/Component.h"

/// Lets the game play itself, to find what only shows after hours: it looks for a match, drives the player's kart,
/// leaves for the menu at the end, and begins again.
class SelfPlayingAI : public Component {
public:
    void OnCreate() override;
    void OnFrame() override;
    void OnDrawDebug() override;

    int raceStarts = 0;
    /// How often a race was loaded without all who were matched.
    int mmTimelimitReached = 0;

private:
    void OnRaceStart();
    void OnRaceEnd();

    double sceneLoadedAt = 0;
};

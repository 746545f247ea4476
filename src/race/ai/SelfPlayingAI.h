#pragma once

#include "engine/scene/Component.h"

/// Lets the game play itself, to find what only shows after hours: it drives the player's kart in every race and
/// leaves for the menu at the end.
class SelfPlayingAI : public Component {
public:
    void OnCreate() override;

    int raceStarts = 0;

private:
    void OnRaceStart();
    void OnRaceEnd();
};

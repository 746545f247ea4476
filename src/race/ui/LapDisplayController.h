#pragma once

#include "engine/scene/Component.h"

class LapCheck;
class Text;

/// Shows the lap that the player, or the ghost that is watched, is on: "2/3".
class LapDisplayController : public Component {
public:
    static void Describe(Description<LapDisplayController>& d);

    void OnStart() override;
    void OnLapCompleted(const Ref<LapCheck>& sender);

    Ref<Text> lapCount;

private:
    void ShowLap(int lap);
};

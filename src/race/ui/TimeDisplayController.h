#pragma once

#include "engine/scene/Component.h"

class Text;

/// Writes the race's clock into the text at or below it: the time driven, or in a challenge the time left.
class TimeDisplayController : public Component {
public:
    static void Describe(Description<TimeDisplayController>& d);

    void OnStart() override;
    void OnLateFrame() override;

    float updatesPerSecond = 10;

private:
    Ref<Text> timeLabel;
    float updateTimer = 0;
};

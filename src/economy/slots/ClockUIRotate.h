#pragma once

#include "engine/scene/Component.h"

/// Lets the hand of a little clock jump on by a quarter turn each second. It needs an `ActionHandler` beside it.
class ClockUIRotate : public Component {
public:
    void OnFrame() override;

private:
    float timer = 0;
};

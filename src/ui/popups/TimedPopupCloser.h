#pragma once

#include "engine/scene/Component.h"

/// Closes its popup after a while, unless another has taken its place.
class TimedPopupCloser : public Component {
public:
    static void Describe(Description<TimedPopupCloser>& d);
    void OnEnable() override { Start(CloseLater()); }

    float seconds = 1.5f;

private:
    Routine CloseLater();
};

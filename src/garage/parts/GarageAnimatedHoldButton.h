#pragma once

#include "core/widgets/AnimatedHoldButton.h"

/// A hold button that is only a button while a tutorial teaches upgrading or equipping: a hold would skip its steps.
class GarageAnimatedHoldButton : public AnimatedHoldButton {
public:
    static void Describe(Description<GarageAnimatedHoldButton>& d);

    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
};

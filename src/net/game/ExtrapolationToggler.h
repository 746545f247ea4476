#pragma once

#include "engine/scene/Component.h"

/// Shows the settings of the prediction among the developers' aids of an online race, and lets them be changed.
class ExtrapolationToggler : public Component {
public:
    void OnDrawDebug() override;

    /// In steps of five metres.
    static void IncrementDistance(int amount);
};

#pragma once

#include "engine/base/Event.h"

/// Asks whether to pay for the selected kart's next level.
class UpgradeKartPopupHelper {
public:
    static inline Event<> OnKartUpgraded;
};

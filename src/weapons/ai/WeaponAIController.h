#pragma once

#include "engine/scene/Component.h"

#include <optional>

/// Decides when a computer driver uses its weapon. So far it only fires a boost in a shortcut that needs one.
class WeaponAIController : public Component {
public:
    void ManualLateUpdate();
    void SetUseBoostAtShortcut();

private:
    std::optional<float> boostTimer;
};

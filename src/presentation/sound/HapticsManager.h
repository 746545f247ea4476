#pragma once

#include "core/SingletonBehaviour.h"

enum class ZestHapticType { Boost, Shoot, Hazard, Bump, OpenChest };

/// Short vibrations for what happens to the player's kart, only while a race runs and the player wants them.
class HapticsManager : public SingletonBehaviour<HapticsManager> {
public:
    static constexpr std::string_view HapticsSettingKey = "HAPTICS";

    static void PlayHaptic(ZestHapticType kind);

    bool IsEnabled() const;

    bool isEnabled = true;
};

#pragma once

#include "services/platform/Haptics.h"

/// Rumbles the first gamepad or motor that this machine has, if any.
class LocalHaptics final : public Haptics {
public:
    void PlayPreset(Device::Haptic preset) override { Device::Vibrate(preset); }
    void PlayContinuous(Device::Vibration vibration, Device::Haptic) override { Device::Vibrate(vibration); }
};

#pragma once

#include "engine/device/Device.h"

/// The motor that lets the player feel something.
class Haptics {
public:
    virtual ~Haptics() = default;

    virtual void PlayPreset(Device::Haptic preset) = 0;
    /// A motor that can't hold a vibration plays `fallback`.
    virtual void PlayContinuous(Device::Vibration vibration, Device::Haptic fallback) = 0;
};

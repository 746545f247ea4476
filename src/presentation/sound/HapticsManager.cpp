#include "presentation/sound/HapticsManager.h"

#include "engine/device/Device.h"
#include "race/core/RaceController.h"
#include "ui/settings/Setting.h"
#include "ui/settings/SettingsManager.h"

void HapticsManager::PlayHaptic(ZestHapticType kind) {
    if (!Instance() || !Instance()->IsEnabled())
        return;
    switch (kind) {
    case ZestHapticType::Boost:
        return Device::Vibrate({.intensity = 0.25f, .sharpness = 0.25f, .seconds = 0.25f});
    case ZestHapticType::Shoot:
        return Device::Vibrate(Device::Haptic::Medium);
    case ZestHapticType::Hazard:
        return Device::Vibrate(Device::Haptic::Failure);
    case ZestHapticType::Bump:
        return Device::Vibrate(Device::Haptic::Light);
    case ZestHapticType::OpenChest:
        return Device::Vibrate(Device::Haptic::Success);
    }
}

bool HapticsManager::IsEnabled() const {
    const Ref<RaceController>& race = RaceController::Instance();
    const Setting* setting = SettingsManager::GetSetting(HapticsSettingKey);
    return isEnabled && race && race->raceState == RaceState::RACE && (!setting || setting->ToggleValue());
}

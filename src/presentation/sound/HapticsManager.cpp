/*
 * Turns a game event into a vibration of the device. `PlayHaptic` first asks whether haptics are
 * wanted at the moment, then looks the kind up in a fixed table and plays its continuous vibration
 * or its preset.
 */
#include "presentation/sound/HapticsManager.h"

#include "engine/describe/Enums.h"
#include "race/core/RaceController.h"
#include "services/platform/Haptics.h"
#include "services/platform/Services.h"
#include "ui/settings/Setting.h"
#include "ui/settings/SettingsManager.h"

#include <algorithm>

namespace {

struct HapticsInfo {
    ZestHapticType kind;
    Device::Haptic preset;
    std::optional<Device::Vibration> continuous{};
};

// Only the Boost row fills `continuous`; in the others it stays empty, and the preset alone is
// played. A new kind needs a row here, or playing it logs an error.
constexpr HapticsInfo hapticMap[] = {
    {ZestHapticType::Boost, Device::Haptic::Light, {{.intensity = 0.25f, .sharpness = 0.25f, .seconds = 0.25f}}},
    {ZestHapticType::Shoot, Device::Haptic::Medium},
    {ZestHapticType::Hazard, Device::Haptic::Failure},
    {ZestHapticType::Bump, Device::Haptic::Light},
    {ZestHapticType::OpenChest, Device::Haptic::Success}};

} // namespace

void HapticsManager::PlayHaptic(ZestHapticType kind) {
    // Without an instance the call does nothing, so callers need not check. An unsupported kind is
    // reported only while haptics are enabled.
    if (!Instance() || !Instance()->IsEnabled())
        return;
    const HapticsInfo* info = std::ranges::find(hapticMap, kind, &HapticsInfo::kind);
    if (info == std::end(hapticMap))
        Log::Error(fmt::format("Tried to play unsupported haptic \"{}\"!", EnumName(kind)));
    else if (info->continuous)
        Services::haptics->PlayContinuous(*info->continuous, info->preset);
    else
        Services::haptics->PlayPreset(info->preset);
}

bool HapticsManager::IsEnabled() const {
    const Ref<RaceController>& race = RaceController::Instance();
    const Setting* setting = SettingsManager::GetSetting(HapticsSettingKey);
    // A setting that cannot be found counts as switched on. A missing race, or one in another
    // state, means no haptics.
    return isEnabled && race && race->raceState == RaceState::RACE && (!setting || setting->ToggleValue());
}

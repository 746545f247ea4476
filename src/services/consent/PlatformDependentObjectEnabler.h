#pragma once

#include "engine/scene/Component.h"

#include <string>

/// Hides its object on some platforms, or by whether the system asks for the permission to track.
class PlatformDependentObjectEnabler : public Component {
public:
    enum class VersionToggle { NoOverride, OnlyEnableOnIOS14, OnlyDisableOnIOS14 };

    static void Describe(Description<PlatformDependentObjectEnabler>& d);
    void OnEnable() override;

    /// As `Device::Platform` names them.
    std::vector<std::string> disableOnPlatforms;
    /// Holds over the list.
    VersionToggle systemVersionToggle = VersionToggle::NoOverride;
};

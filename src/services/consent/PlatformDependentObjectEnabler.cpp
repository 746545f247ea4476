#include "services/consent/PlatformDependentObjectEnabler.h"

#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "services/consent/AppTrackingManager.h"

void PlatformDependentObjectEnabler::Describe(Description<PlatformDependentObjectEnabler>& d) {
    d.Field("disableOnPlatforms", &PlatformDependentObjectEnabler::disableOnPlatforms);
    d.Field("systemVersionToggle", &PlatformDependentObjectEnabler::systemVersionToggle);
}

void PlatformDependentObjectEnabler::OnEnable() {
    if (systemVersionToggle == VersionToggle::NoOverride)
        object->SetActive(std::ranges::count(disableOnPlatforms, Device::Platform()) == 0);
    else
        object->SetActive(AppTrackingManager::IsAppTrackingAuthorizationRequiredOnSystem() ==
                          (systemVersionToggle == VersionToggle::OnlyEnableOnIOS14));
}

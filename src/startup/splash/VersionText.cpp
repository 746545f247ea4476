/*
 * Fills the text once, on creation, with the version and build number that the device layer
 * reports.
 */
#include "startup/splash/VersionText.h"

#include "engine/device/Device.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

#include <fmt/core.h>

std::string VersionText::GetVersionText() {
    return fmt::format("v{} build {}", Device::AppVersion(), Device::AppBuild());
}

void VersionText::OnCreate() {
    Get<Text>()->SetText(GetVersionText());
}

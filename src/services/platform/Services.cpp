#include "services/platform/Services.h"

#include "engine/program/Program.h"
#include "services/platform/LocalAssetPack.h"
#include "services/platform/LocalHaptics.h"
#include "services/platform/LocalInstallAttribution.h"
#include "services/platform/LocalInternetProbe.h"
#include "services/platform/LocalRemoteConfig.h"
#include "services/platform/LocalReview.h"
#include "services/platform/LocalSignIn.h"
#include "services/platform/LocalTrackingPermission.h"

namespace {

/// Empty in a run that stores nothing.
std::filesystem::path InDataFolder(std::string_view file) {
    const std::filesystem::path folder = Program::Options().dataFolder;
    return folder.empty() ? folder : folder / file;
}

} // namespace

void Services::UseLocal() {
    assetPacks = std::make_shared<LocalAssetPack>();
    haptics = std::make_shared<LocalHaptics>();
    installAttribution = std::make_shared<LocalInstallAttribution>(InDataFolder("install.json"));
    internetProbe = std::make_shared<LocalInternetProbe>();
    remoteConfig = std::make_shared<LocalRemoteConfig>(InDataFolder("remote-config.json"));
    review = std::make_shared<LocalReview>();
    signIn = std::make_shared<LocalSignIn>(InDataFolder("sign-in.json"));
    trackingPermission = std::make_shared<LocalTrackingPermission>();
}

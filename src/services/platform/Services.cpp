/*
 * Fills the pointers in Services with the versions that run on this machine alone. UseLocal has to
 * run before anything reaches for a service: Purchaser::OnAwake, for one, uses the store without
 * asking whether it is there. Several services read their wishes from a file of their own in the
 * data folder.
 */
#include "services/platform/Services.h"

#include "engine/program/Program.h"
#include "services/platform/JsonLines.h"
#include "services/platform/LocalAds.h"
#include "services/platform/LocalAnalytics.h"
#include "services/platform/LocalAppEvents.h"
#include "services/platform/LocalAssetPack.h"
#include "services/platform/LocalBillboards.h"
#include "services/platform/LocalHaptics.h"
#include "services/platform/LocalInstallAttribution.h"
#include "services/platform/LocalInternetProbe.h"
#include "services/platform/LocalLinks.h"
#include "services/platform/LocalNotifications.h"
#include "services/platform/LocalRemoteConfig.h"
#include "services/platform/LocalReview.h"
#include "services/platform/LocalSignIn.h"
#include "services/platform/LocalStore.h"
#include "services/platform/LocalTrackingPermission.h"

namespace {

/// Empty in a run that stores nothing.
std::filesystem::path InDataFolder(std::string_view file) {
    const std::filesystem::path folder = Program::Options().dataFolder;
    // An empty folder joined with a name would give the bare name, and so a file in the working
    // directory.
    return folder.empty() ? folder : folder / file;
}

} // namespace

void Services::UseLocal() {
    // Analytics, app events, billboards and install attribution share this one object.
    const auto lines = std::make_shared<JsonLines>(Program::Options().dataFolder);
    ads = std::make_shared<LocalAds>(InDataFolder("ads.json"));
    altBillboards = std::make_shared<LocalAltBillboards>();
    analytics = std::make_shared<LocalAnalytics>(lines);
    appEvents = std::make_shared<LocalAppEvents>(lines);
    assetPacks = std::make_shared<LocalAssetPack>();
    billboards = std::make_shared<LocalBillboards>(lines);
    haptics = std::make_shared<LocalHaptics>();
    installAttribution = std::make_shared<LocalInstallAttribution>(InDataFolder("install.json"), lines);
    internetProbe = std::make_shared<LocalInternetProbe>();
    links = std::make_shared<LocalLinks>();
    notifications = std::make_shared<LocalNotifications>(Program::Options().dataFolder,
                                                         Program::Options().presentation == Presentation::Window);
    remoteConfig = std::make_shared<LocalRemoteConfig>(InDataFolder("remote-config.json"));
    review = std::make_shared<LocalReview>();
    signIn = std::make_shared<LocalSignIn>(InDataFolder("sign-in.json"));
    // LocalStore calls shared_from_this, so it has to be owned by a shared_ptr.
    store = std::make_shared<LocalStore>(InDataFolder("store.json"));
    // Made without a status, it reports that the system asks for no permission.
    trackingPermission = std::make_shared<LocalTrackingPermission>();
}

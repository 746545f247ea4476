#include "backend/config/ABTestManager.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/config/RemoteConfigManager.h"
#include "backend/data/Shared.h"
#include "engine/describe/Description.h"

namespace {

constexpr std::string_view defaultSegmentName = "Normal";

/// What the log calls one list of settings, within a sentence and at its beginning.
struct ListName {
    std::string_view within, beginning;
};

template<class Setting>
const Setting* FindSegment(const std::vector<Setting>& settings, std::string_view segment, ListName list) {
    const Setting* found = FindBy(settings, &Setting::SegmentName, segment);
    if (found && (found->IsSegmentEnabled || segment == defaultSegmentName))
        return found;

    const Setting* usual = FindBy(settings, &Setting::SegmentName, defaultSegmentName);
    if (!usual) {
        Log::Error(fmt::format("ABTestManager: Failed to fetch default {} settings ({})! Returning null.", list.within,
                               defaultSegmentName));
        return nullptr;
    }
    const std::string reason = found ? fmt::format("{} settings segment is not enabled", list.beginning)
                                     : fmt::format("Failed to fetch {} settings", list.within);
    Log::Warning(fmt::format("ABTestManager: {} ({}). Returning default {} settings ({}).", reason, segment,
                             list.within, defaultSegmentName));
    return usual;
}

} // namespace

void ABTestManager::Describe(Description<ABTestManager>& d) {
    d.Field("initializationDelay", &ABTestManager::initializationDelay);
    d.Field("debugSegmentOverride", &ABTestManager::debugSegmentOverride);
}

void ABTestManager::OnAwake() {
    Backend::OnLogin.Add(this, &ABTestManager::OnLogin);
}

std::string ABTestManager::GetCurrentTestName() {
    return RemoteConfigManager::Instance()->GetTestName();
}

std::string ABTestManager::GetCurrentEconomyTestSegmentName() {
    return RemoteConfigManager::Instance()->GetEconomyTestSegmentName();
}

std::string ABTestManager::GetCurrentOfferTestSegmentName() {
    return RemoteConfigManager::Instance()->GetOfferTestSegmentName();
}

const ABSetting* ABTestManager::GetCurrentABTestSegmentSettings() const {
    return GetABTestSegmentSettings(InForce(remoteCurrentABTestSegmentName));
}

const EconomyABSetting* ABTestManager::GetCurrentEconomyTestSegmentSettings() const {
    return GetEconomyTestSegmentSettings(InForce(remoteCurrentEconomyTestSegmentName));
}

const OfferABSetting* ABTestManager::GetCurrentOfferTestSegmentSettings() const {
    return GetOfferTestSegmentSettings(InForce(remoteCurrentOfferTestSegmentName));
}

const ABSetting* ABTestManager::GetABTestSegmentSettings(std::string_view segment) {
    return FindSegment(Shared::sharedData().Settings.ABSettings, segment, {"AB", "AB"});
}

const EconomyABSetting* ABTestManager::GetEconomyTestSegmentSettings(std::string_view segment) {
    return FindSegment(Shared::sharedData().Settings.EconomyABSettings, segment, {"economy AB", "Economy AB"});
}

const OfferABSetting* ABTestManager::GetOfferTestSegmentSettings(std::string_view segment) {
    return FindSegment(Shared::sharedData().Settings.OfferABSettings, segment, {"offer AB", "Offer AB"});
}

bool ABTestManager::CheckABFeatureFlag(std::string_view flag) const {
    const ABSetting* setting = GetCurrentABTestSegmentSettings();
    return setting && std::ranges::count(setting->FeatureFlags, flag) > 0;
}

void ABTestManager::SetDebugSegmentOverride(std::string segment) {
    debugSegmentOverride = std::move(segment);
    Log::Info("ABTestManager: Set debug segment override: " + debugSegmentOverride);
}

std::string_view ABTestManager::InForce(const std::string& remoteName) const {
    if (!debugSegmentOverride.empty())
        return debugSegmentOverride;
    return remoteName.empty() ? defaultSegmentName : remoteName;
}

void ABTestManager::OnLogin(bool success) {
    if (success)
        Start(CheckAndSetTestSegmentWithDelay());
}

Routine ABTestManager::CheckAndSetTestSegmentWithDelay() {
    co_await Seconds(initializationDelay);
    remoteCurrentABTestSegmentName = GetCurrentTestName();
    remoteCurrentEconomyTestSegmentName = GetCurrentEconomyTestSegmentName();
    remoteCurrentOfferTestSegmentName = GetCurrentOfferTestSegmentName();
    // The login may have ended during the wait; the next one brings another check.
    if (Backend::HasLoggedIn())
        ChangeEconomyTestSegment(remoteCurrentABTestSegmentName, remoteCurrentEconomyTestSegmentName);
}

void ABTestManager::ChangeEconomyTestSegment(const std::string& testName, const std::string& segmentName) {
    if (segmentName == backendCurrentEconomyTestSegmentName) {
        Log::Warning(fmt::format(
            "ABTestManager: Economy A/B test segment is already: {}. Not changing economy A/B test segment!",
            segmentName));
        return;
    }
    Log::Info(
        fmt::format("ABTestManager: Changing economy A/B test segment to: {} (Test name: {})", segmentName, testName));
    Backend::Instance()->ChangeABSegment(segmentName, [=, self = Ref(this)](HttpRequest& request) {
        if (!self || request.IsResendPending)
            return;
        if (request.IsSuccess()) {
            self->backendCurrentEconomyTestSegmentName = segmentName;
            OnTestSegmentAssigned.Raise(testName, segmentName);
            Log::Info("Changing economy test segment succeeded!");
        } else {
            OnTestSegmentAssignFailed.Raise(testName);
            Log::Error(fmt::format("Changing economy test segment failed! ({})", request.ResponseCode));
        }
    });
}

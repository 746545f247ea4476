#pragma once

#include "core/SingletonBehaviour.h"

struct ABSetting;
struct EconomyABSetting;
struct OfferABSetting;

/// Hands out the settings of the segments that the remote configuration has put the player in, and after each login
/// tells the backend the one for the economy. The settings lie in the game data: keep none beyond a frame.
class ABTestManager : public SingletonBehaviour<ABTestManager> {
public:
    /// The backend has accepted the segment (test name, segment name), or has refused it (test name).
    static inline Event<std::string, std::string> OnTestSegmentAssigned;
    static inline Event<std::string> OnTestSegmentAssignFailed;

    static void Describe(Description<ABTestManager>& d);
    void OnAwake() override;

    static std::string GetCurrentTestName();
    static std::string GetCurrentEconomyTestSegmentName();
    static std::string GetCurrentOfferTestSegmentName();

    const ABSetting* GetCurrentABTestSegmentSettings() const;
    const EconomyABSetting* GetCurrentEconomyTestSegmentSettings() const;
    const OfferABSetting* GetCurrentOfferTestSegmentSettings() const;
    /// Those of "Normal" for a segment that is unknown or switched off; null if the game data lacks even these.
    static const ABSetting* GetABTestSegmentSettings(std::string_view segment);
    static const EconomyABSetting* GetEconomyTestSegmentSettings(std::string_view segment);
    static const OfferABSetting* GetOfferTestSegmentSettings(std::string_view segment);
    bool CheckABFeatureFlag(std::string_view flag) const;

    void ChangeEconomyTestSegment(const std::string& testName, const std::string& segmentName);
    /// For developers: unless it is empty, it takes the place of all three remote names.
    void SetDebugSegmentOverride(std::string segment);

    /// Seconds from a login to the look at the segments.
    float initializationDelay = 0.5f;

private:
    void OnLogin(bool success);
    Routine CheckAndSetTestSegmentWithDelay();
    std::string_view InForce(const std::string& remoteName) const;

    std::string debugSegmentOverride;
    std::string remoteCurrentABTestSegmentName;
    std::string remoteCurrentEconomyTestSegmentName;
    std::string remoteCurrentOfferTestSegmentName;
    std::optional<std::string> backendCurrentEconomyTestSegmentName;
};

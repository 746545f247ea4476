#pragma once

#include "services/platform/AdService.h"

#include <filesystem>

/// Shows pictures of the game itself: a track or a kart, for a few seconds. Nobody pays for them, so it interrupts the
/// player with nothing that has no reward, unless a file asks for a try. Each member may be missing, and so may the
/// file:
///
///     {"hasPlainBreaks": true, "loadSeconds": 8, "failsToLoad": false, "failsToShow": false}
class LocalAds final : public AdService {
public:
    struct Trial {
        bool hasPlainBreaks = false;
        double loadSeconds = 0;
        bool failsToLoad = false;
        bool failsToShow = false;
    };

    explicit LocalAds(Trial trial) : trial(trial) {}
    explicit LocalAds(const std::filesystem::path& file);

    RoutineOf<std::vector<Adapter>> Start() override;
    std::shared_ptr<FullScreenAd> Create(AdFormat format, std::string adUnit) override;
    void SetConsent(bool) override {}

private:
    Trial trial;
};

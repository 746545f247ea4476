#pragma once

#include "services/platform/AdService.h"

/// Has no advertisements yet: every load fails.
class LocalAds final : public AdService {
public:
    RoutineOf<std::vector<Adapter>> Start() override { co_return std::vector<Adapter>(); }
    std::shared_ptr<FullScreenAd> Create(AdFormat format, std::string adUnit) override;
    void SetConsent(bool) override {}
};

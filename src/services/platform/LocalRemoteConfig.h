#pragma once

#include "services/platform/RemoteConfigService.h"

#include <filesystem>

/// Fetches its values from a file with one JSON object. Without that file there are only the defaults.
class LocalRemoteConfig final : public RemoteConfigService {
public:
    explicit LocalRemoteConfig(std::filesystem::path file) : file(std::move(file)) {}

    void SetDefaults(Values values) override { defaults = std::move(values); }
    RoutineOf<FetchInfo> Fetch(TimeSpan cacheExpiry) override;
    void Activate() override { active = fetched; }
    std::optional<std::string> Value(std::string_view key) const override;

private:
    std::filesystem::path file;
    Values defaults, fetched, active;
    std::optional<DateTime> fetchTime;
};

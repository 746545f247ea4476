#pragma once

#include "services/platform/AnalyticsService.h"
#include "services/platform/JsonLines.h"
#include "startup/guards/EulaUtility.h"

/// Keeps on this machine what others would send away: one line for each call. It is there for who has accepted the
/// terms.
class LocalAnalytics final : public AnalyticsService {
public:
    explicit LocalAnalytics(std::shared_ptr<JsonLines> lines) : lines(std::move(lines)) {}

    RoutineOf<Status> CheckDependencies() override {
        co_return EulaUtility::HasAcceptedTheLatestEula() ? Status::Available : Status::Unavailable;
    }
    void LogEvent(const std::string& name, const Json& parameters) override {
        lines->Add("analytics", Json::Object({{"event", name}, {"parameters", parameters}}));
    }
    void LogAppOpen() override { lines->Add("analytics", Json::Object({{"event", "app_open"}})); }
    void SetUserId(const std::string& id) override { lines->Add("analytics", Json::Object({{"user", id}})); }
    void SetUserProperty(const std::string& name, const std::string& value) override {
        lines->Add("analytics", Json::Object({{"property", name}, {"value", value}}));
    }

private:
    std::shared_ptr<JsonLines> lines;
};

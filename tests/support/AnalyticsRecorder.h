#pragma once

#include "services/analytics/AnalyticsWrapper.h"
#include "services/platform/AnalyticsService.h"
#include "services/platform/Services.h"

#include <stdexcept>

/// Remembers what the game reports of itself, and may break down.
class AnalyticsRecorder final : public AnalyticsService {
public:
    /// Also in an unseen run, and without the player's consent.
    static std::shared_ptr<AnalyticsRecorder> Begin() {
        const auto recorder = std::make_shared<AnalyticsRecorder>();
        Services::analytics = recorder;
        AnalyticsWrapper::Instance()->isBatchMode = false;
        AnalyticsWrapper::Instance()->OnPause(false);
        return recorder;
    }

    RoutineOf<Status> CheckDependencies() override { co_return Status::Available; }
    void LogEvent(const std::string& name, const Json& parameters) override {
        events.emplace_back(name, parameters);
        if (name == broken)
            throw std::runtime_error("analytics broke down");
    }
    void LogAppOpen() override {}
    void SetUserId(const std::string&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}

    std::vector<std::string> NamesWith(std::string_view beginning) const {
        std::vector<std::string> names;
        for (const auto& [name, parameters] : events)
            if (name.starts_with(beginning))
                names.push_back(name);
        return names;
    }

    /// A line for each kind of event, sorted: its name, and its parameters with their types.
    std::vector<std::string> Kinds() const {
        std::vector<std::string> kinds;
        for (const auto& [name, parameters] : events) {
            std::string kind = name;
            for (const auto& [key, value] : parameters.Members())
                kind += fmt::format(" {}:{}", key, value.IsText() ? "text" : "number");
            if (std::ranges::find(kinds, kind) == kinds.end())
                kinds.push_back(kind);
        }
        std::ranges::sort(kinds);
        return kinds;
    }

    std::vector<std::pair<std::string, Json>> events;
    /// The name of the event that it can't take.
    std::string broken;
};

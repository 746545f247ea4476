#pragma once

#include "services/platform/AppEventsService.h"
#include "services/platform/JsonLines.h"
#include "startup/guards/EulaUtility.h"

/// There is no network behind it: what it is told stays on this machine. It begins once the terms are accepted.
class LocalAppEvents final : public AppEventsService {
public:
    explicit LocalAppEvents(std::shared_ptr<JsonLines> lines) : lines(std::move(lines)) {}

    bool IsInitialized() const override { return isInitialized; }
    Routine Initialize() override {
        isInitialized = EulaUtility::HasAcceptedTheLatestEula();
        co_return;
    }
    void ActivateApp() override { lines->Add("app-events", Json::Object({{"event", "activated"}})); }
    void LogEvent(const std::string& name, const Json& parameters) override {
        lines->Add("app-events", Json::Object({{"event", name}, {"parameters", parameters}}));
    }

private:
    std::shared_ptr<JsonLines> lines;
    bool isInitialized = false;
};

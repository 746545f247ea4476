#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/documents/Json.h"

#include <map>
#include <memory>
#include <vector>

class AnalyticsService;

/// The one way on which the game reports what happens in it: to the analytics service and to the social network's.
/// Parameters are numbers and texts, in order. Nothing is reported before the player has accepted the terms.
class AnalyticsWrapper : public SingletonBehaviour<AnalyticsWrapper> {
public:
    void OnAwake() override;
    void OnPause(bool paused) override;

    /// One with too many parameters goes out in several, which share an "id".
    void LogEvent(const std::string& name, const Json& parameters = Json::Object());
    /// Once for each installation.
    void LogCustomSingletonEvent(const std::string& name, const Json& parameters = Json::Object());
    static std::vector<Json> SplitEvent(const std::string& name, const Json& parameters);

    /// A run that nobody sees is a test, and reports nothing.
    bool isBatchMode = false;

private:
    Routine BeginServices();
    Routine SendDelayedLaunchEvent(double delay);
    void Send(const std::string& name, const Json& parameters);
    void LogAnalyticsServiceEvent(const std::string& name, const Json& parameters);
    void InitAnalyticsUserId();
    void SetAnalyticsUserProperties();

    /// Empty until the service takes events.
    std::shared_ptr<AnalyticsService> analyticsApp;
    bool isAnalyticsUserIdInitialized = false;
    /// As the service knows them.
    std::map<std::string, std::string> userProperties;
};

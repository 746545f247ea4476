#include "services/analytics/AnalyticsWrapper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "engine/program/Program.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/consent/ConsentPopupHelper.h"
#include "services/platform/AnalyticsService.h"
#include "services/platform/AppEventsService.h"
#include "services/platform/Services.h"
#include "services/store/Purchaser.h"

void AnalyticsWrapper::OnAwake() {
    isBatchMode = !Program::IsDrawn();
    ConsentPopupHelper::OnPrivacyPolicyAccepted.Add(this, [this] { Start(BeginServices()); });
}

void AnalyticsWrapper::OnPause(bool paused) {
    if (!paused) {
        Start(BeginServices());
        return;
    }
    if (isBatchMode)
        return;
    if (analyticsApp)
        analyticsApp->LogAppOpen();
    // The system may end what lies in the background, without a word.
    Settings::Save();
}

/// Whenever the game comes to the front. Before the player has accepted the terms, the services refuse.
Routine AnalyticsWrapper::BeginServices() {
    if (isBatchMode)
        co_return;
    const std::shared_ptr<AppEventsService> appEvents = Services::appEvents;
    if (!appEvents->IsInitialized())
        co_await appEvents->Initialize();
    if (appEvents->IsInitialized())
        appEvents->ActivateApp();

    const std::shared_ptr<AnalyticsService> service = Services::analytics;
    if (co_await service->CheckDependencies() != AnalyticsService::Status::Available)
        co_return;
    analyticsApp = service;
    service->LogAppOpen();
    InitAnalyticsUserId();
    Start(SendDelayedLaunchEvent(1));
}

Routine AnalyticsWrapper::SendDelayedLaunchEvent(double delay) {
    co_await RealSeconds(delay);
    LogCustomSingletonEvent("first_launch");
}

void AnalyticsWrapper::LogEvent(const std::string& name, const Json& parameters) {
    if (isBatchMode || name.empty())
        return;
    for (const Json& part : SplitEvent(name, parameters))
        Send(name, part);
    SetAnalyticsUserProperties();
}

void AnalyticsWrapper::LogCustomSingletonEvent(const std::string& name, const Json& parameters) {
    if (isBatchMode || name.empty() || Settings::Has(name))
        return;
    Send(name, parameters);
    Settings::Set(name, 1);
}

std::vector<Json> AnalyticsWrapper::SplitEvent(const std::string& name, const Json& parameters) {
    const std::size_t most = AnalyticsManager::MaxEventProperties;
    if (parameters.Size() <= most)
        return {parameters};
    const std::string id = Codes::NewUuid();
    std::vector<Json> parts;
    for (const auto& [key, value] : parameters.Members()) {
        if (parts.empty() || parts.back().Size() == most)
            parts.push_back(Json::Object({{"id", id}}));
        parts.back().Set(key, value);
    }
    Log::Info(fmt::format("Splitted {} into {} events with total of {} properties with id {}", name, parts.size(),
                          parameters.Size() + parts.size(), id));
    return parts;
}

void AnalyticsWrapper::Send(const std::string& name, const Json& parameters) {
    LogAnalyticsServiceEvent(name, parameters);
    if (Services::appEvents->IsInitialized())
        Services::appEvents->LogEvent(name, parameters);
}

void AnalyticsWrapper::LogAnalyticsServiceEvent(const std::string& name, const Json& parameters) {
    if (!analyticsApp)
        return;
    InitAnalyticsUserId();
    Json typed = parameters;
    for (const auto& [key, value] : parameters.Members()) {
        if (value.IsNull())
            return Log::Error(key + " value is null in analytics parameters! Canceling event.");
        if (!value.IsNumber() && !value.IsText()) {
            Log::Error(fmt::format("{} is neither a number nor a text in analytics parameters: {}", key, value.Text()));
            typed.Remove(key);
        }
    }
    analyticsApp->LogEvent(name, typed);
}

void AnalyticsWrapper::InitAnalyticsUserId() {
    if (isAnalyticsUserIdInitialized || !Backend::Instance() || !Backend::HasLoggedIn())
        return;
    isAnalyticsUserIdInitialized = true;
    analyticsApp->SetUserId(std::to_string(User::Me()->Id));
}

void AnalyticsWrapper::SetAnalyticsUserProperties() {
    const std::shared_ptr<User> me = User::Me();
    if (!analyticsApp || !me || !Backend::HasLoggedIn())
        return;
    const std::pair<const char*, std::string> properties[] = {
        {"gems", std::to_string(me->GetBalance("diamonds"))},
        {"coins", std::to_string(me->GetBalance("coins"))},
        {"powerpoints", std::to_string(me->GetBalance("powerpoints"))},
        {"league_rank", std::to_string(me->SkillRating)},
        {"team_id", me->Clan ? std::to_string(me->Clan->Id) : ""},
        {"team_name", me->Clan ? me->Clan->Name : ""},
        {"offer_segment", std::to_string(Settings::Int(Purchaser::PurchaserSegmentPrefKey))}};
    for (const auto& [name, value] : properties) {
        const auto known = userProperties.find(name);
        if (known != userProperties.end() && known->second == value)
            continue;
        userProperties[name] = value;
        analyticsApp->SetUserProperty(name, value);
    }
}

#include "services/analytics/AnalyticsManager.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/transport/NetUtils.h"
#include "net/transport/PingData.h"
#include "net/transport/TcpConnection.h"
#include "services/analytics/AnalyticsWrapper.h"
#include "services/platform/Services.h"

#include <algorithm>
#include <numeric>

void AnalyticsManager::Describe(Description<AnalyticsManager>& d) {
    d.Field("sendFromGame", &AnalyticsManager::sendFromGame);
}

void AnalyticsManager::OnStart() {
    if (!sendFromGame)
        return;
    ReportRaces();
    ReportConnections();
    ReportFirstTime();
    ReportStart();
    ReportEconomy();
    ReportPurchases();
    ReportTeamsAndFriends();
    ReportAds();
}

/// In real time, which lessons don't slow down.
void AnalyticsManager::OnFrame() {
    const float frame = Time::RealDelta();
    fpsTimer += frame;
    if (fpsTimer < 1 || frame <= 0)
        return;
    fpsTimer = 0;
    fpsValues.Enqueue(1 / frame);
}

void AnalyticsManager::LogEvent(const std::string& name, const Json& parameters) {
    if (name.empty())
        return Log::Error("AnalyticsManager: Cannot log event with empty event name!");
    if (AnalyticsWrapper::Instance())
        AnalyticsWrapper::Instance()->LogEvent(name, parameters);
}

void AnalyticsManager::LogAttributionEvent(const std::string& name, const InstallAttribution::Values& values) {
    if (name.empty())
        return Log::Error("AnalyticsManager: LogAttributionEvent needs an event name!");
    Services::installAttribution->SendEvent(name, values);
}

bool AnalyticsManager::IsReporting() {
    return AnalyticsWrapper::Instance() && !AnalyticsWrapper::Instance()->isBatchMode;
}

Json AnalyticsManager::GetStats(const std::vector<double>& series, const std::string& name, bool smallerIsBetter) {
    const std::vector<double> values = series.empty() ? std::vector<double>{-1} : series;
    const auto [least, most] = std::ranges::minmax(values);
    Json stats =
        Json::Object({{"average_" + name, std::accumulate(values.begin(), values.end(), 0.0) / double(values.size())},
                      {"median_" + name, NetUtils::Median(values)},
                      {"min_" + name, least},
                      {"max_" + name, most}});
    for (const int percent : {90, 50, 10})
        stats.Set(fmt::format("{}percent-is-{}-than_{}", percent, smallerIsBetter ? "smaller" : "larger", name),
                  NetUtils::Percentile(values, float(percent) / 100, smallerIsBetter));
    return stats;
}

Json AnalyticsManager::GetFps() const {
    return GetStats({fpsValues.begin(), fpsValues.end()}, "fps", false);
}

Json AnalyticsManager::GetTcpPing() {
    const PingData* ping = Extensions::GetPing(&GameHelper::Instance()->netClient);
    std::vector<double> milliseconds = ping ? ping->LatencyHistory() : std::vector<double>();
    for (double& each : milliseconds)
        each *= 1000;
    return GetStats(milliseconds, "tcpPing", true);
}

Json AnalyticsManager::GetTcpQueueSize() {
    const auto tcp = std::dynamic_pointer_cast<TcpConnection>(GameHelper::Instance()->netClient.Tcp);
    const std::vector<int> sizes = tcp ? tcp->SendQueueSizeHistory : std::vector<int>();
    return GetStats({sizes.begin(), sizes.end()}, "tcpQueue", true);
}

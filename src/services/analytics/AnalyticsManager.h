#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Log.h"
#include "engine/documents/Json.h"
#include "net/transport/FixedSizedQueue.h"
#include "net/transport/Message.h"
#include "services/platform/InstallAttribution.h"

#include <vector>

struct StoreProduct;

/// Turns what the game tells of itself into analytics events. It hears of everything and changes nothing: whatever goes
/// wrong in here stays in here.
class AnalyticsManager : public SingletonBehaviour<AnalyticsManager> {
public:
    using Keys = std::vector<const char*>;

    static constexpr int MaxEventProperties = 25;

    static void Describe(Description<AnalyticsManager>& d);
    static void LogEvent(const std::string& name, const Json& parameters = Json::Object());
    /// To the service that knows how players come to the game.
    static void LogAttributionEvent(const std::string& name, const InstallAttribution::Values& values = {});

    void OnStart() override;
    void OnFrame() override;

    bool IsEnabled() const { return sendFromGame; }
    void FirstChestTapped();

    /// Average, median, least, most and three percentiles of a series, each under a key that ends in `name`. All are -1
    /// for an empty one.
    static Json GetStats(const std::vector<double>& series, const std::string& name, bool smallerIsBetter);

private:
    // The catalogue, by subject: what is sent when, and with which parameters.
    void ReportRaces();
    void ReportConnections();
    void ReportFirstTime();
    void ReportStart();
    void ReportEconomy();
    void ReportPurchases();
    void ReportTeamsAndFriends();
    void ReportAds();

    /// Calls `handler` with the event's arguments, and lets none of its exceptions through.
    template<class... A, class F>
    void When(Event<A...>& trigger, F handler);
    /// Sends an event whose first parameters are the trigger's arguments. Keys beyond those name facts that
    /// hold at that moment.
    template<class... A>
    void Report(Event<A...>& trigger, const std::string& name, Keys keys = {});

    /// Not in a run that nobody sees.
    static bool IsReporting();

    void OnRaceStart();
    void OnGameFinished();
    void OnCareerRaceStart(int levelID);
    void OnCareerRaceEnd(int levelID);
    void OnGameDisconnected(DisconnectReason reason);

    void SendFunnelStep(const std::string& step, const Json& more = Json::Object());
    void SendDownloadStep(const std::string& step);
    std::string SendPurchase(const std::string& name, const std::string& specialName, const StoreProduct& product);
    /// With what is in `first`, then the facts of these names. A name that is in both only tells the place.
    void SendFacts(const std::string& name, const Keys& keys, const Json& first = Json::Object());
    void AddFact(Json& parameters, const std::string& key) const;
    Json GetFps() const;
    static Json GetTcpPing();
    static Json GetTcpQueueSize();

    bool sendFromGame = true;
    /// Seconds since the last sample.
    float fpsTimer = 0;
    FixedSizedQueue<float> fpsValues{200};
    /// Of the last match.
    int botCount = 0;
};

template<class... A, class F>
void AnalyticsManager::When(Event<A...>& trigger, F handler) {
    trigger.Add(this, [handler](A... arguments) {
        if (!IsReporting())
            return;
        try {
            handler(arguments...);
        } catch (...) {
            Log::CaughtException("AnalyticsManager");
        }
    });
}

template<class... A>
void AnalyticsManager::Report(Event<A...>& trigger, const std::string& name, Keys keys) {
    When(trigger, [this, name, keys](const A&... arguments) {
        Json parameters = Json::Object();
        auto key = keys.begin();
        (parameters.Set(*key++, Json(arguments)), ...);
        SendFacts(name, {key, keys.end()}, parameters);
    });
}

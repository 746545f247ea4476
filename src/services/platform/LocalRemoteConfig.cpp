#include "services/platform/LocalRemoteConfig.h"

#include "engine/base/Files.h"
#include "engine/documents/Json.h"
#include "engine/time/Time.h"

RoutineOf<RemoteConfigService::FetchInfo> LocalRemoteConfig::Fetch(TimeSpan cacheExpiry) {
    co_await NextFrame();
    if (!fetchTime || Time::UtcNow() - *fetchTime >= cacheExpiry) {
        const std::optional<Json> document = Json::Parse(Files::ReadText(file).value_or("{}"));
        if (!document || !document->IsObject())
            co_return FetchInfo{.status = FetchInfo::Status::Error, .time = {}};
        fetched.clear();
        for (const auto& [key, value] : document->Members())
            fetched[key] = value.IsText() ? value.AsText() : value.Text();
        fetchTime = Time::UtcNow();
    }
    co_return FetchInfo{FetchInfo::Status::Success, *fetchTime};
}

std::optional<std::string> LocalRemoteConfig::Value(std::string_view key) const {
    for (const Values* values : {&active, &defaults})
        if (const auto found = values->find(key); found != values->end())
            return found->second;
    return std::nullopt;
}

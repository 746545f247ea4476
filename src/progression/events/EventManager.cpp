/*
 * Asks the backend for the event after a login and keeps its name and end. Listeners are told of
 * each reply that can be read, and the next two events are handed on as notifications. Logins
 * before nextChange ask nothing.
 */
#include "progression/events/EventManager.h"

#include "backend/client/Backend.h"
#include "core/JsonExtensions.h"
#include "engine/time/Time.h"
#include "services/notifications/LocalNotificationSender.h"

namespace {

constexpr std::string_view noEvent = "None";

} // namespace

void EventManager::OnAwake() {
    Backend::OnLogin.Add(this, &EventManager::OnLogin);
}

// The end is checked on each call, so the name turns empty on time without a new reply.
std::string EventManager::CurrentEvent() {
    const Ref<EventManager>& events = Instance();
    return events && Time::UtcNow() < events->currentEnd ? events->currentEvent : "";
}

void EventManager::OnLogin(bool succeeded) {
    if (!succeeded || Time::UtcNow() < nextChange)
        return;
    // The manager may be gone when the reply comes, hence the test of self.
    Backend::Instance()->GetEventInfo([self = Ref(this)](HttpRequest& reply) {
        if (self && reply.IsSuccess())
            self->ParseEvent(reply);
    });
}

void EventManager::ParseEvent(const HttpRequest& reply) {
    const std::optional<Json> events = JsonExtensions::ParseJson(reply.Response());
    // An incomplete reply leaves the earlier event in place.
    if (!events || !(*events)["CurrentEvent"].IsText() || !(*events)["SecondsToEnd"].IsNumber())
        return;
    const DateTime now = Time::UtcNow();
    const auto name = events->Get<std::string>("CurrentEvent");
    currentEvent = name == noEvent ? "" : name;
    currentEnd = now.AddSeconds(events->Get<double>("SecondsToEnd"));
    // With no event and 3600 seconds to the next, logins ask again after an hour.
    nextChange = currentEvent.empty() ? now.AddSeconds(events->Get<double>("SecondsToNextEventStart")) : currentEnd;
    // Raised after the fields are set, because listeners read them at once.
    OnEventLoaded.Raise();

    LocalNotificationSender& reminders = *LocalNotificationSender::Instance();
    reminders.ScheduleEventNotification(events->Get<std::string>("NextEvent", std::string(noEvent)),
                                        events->Get<int>("SecondsToNextEventStart"));
    reminders.ScheduleEventNotification(events->Get<std::string>("SecondNextEvent", std::string(noEvent)),
                                        events->Get<int>("SecondsToSecondNextEventStart"));
}

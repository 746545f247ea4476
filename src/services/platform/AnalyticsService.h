#pragma once

#include "engine/documents/Json.h"
#include "engine/time/Routine.h"

/// Counts what happens in the game, for its makers.
class AnalyticsService {
public:
    enum class Status { Available, Unavailable };

    virtual ~AnalyticsService() = default;

    /// Until it has answered that it is available, it takes no events.
    virtual RoutineOf<Status> CheckDependencies() = 0;
    /// `parameters` is an object of numbers and texts, or null.
    virtual void LogEvent(const std::string& name, const Json& parameters) = 0;
    /// Its own event for a start of the game.
    virtual void LogAppOpen() = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};

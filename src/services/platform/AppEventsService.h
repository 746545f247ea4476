#pragma once

#include "engine/documents/Json.h"
#include "engine/time/Routine.h"

/// Tells a social network what its members do in the game.
class AppEventsService {
public:
    virtual ~AppEventsService() = default;

    virtual bool IsInitialized() const = 0;
    virtual Routine Initialize() = 0;
    virtual void ActivateApp() = 0;
    /// `parameters` is an object of numbers and texts, or null.
    virtual void LogEvent(const std::string& name, const Json& parameters) = 0;
};

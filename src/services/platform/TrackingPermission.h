#pragma once

#include "engine/base/Event.h"

#include <optional>
#include <string>

enum class TrackingStatus { NOT_DETERMINED, RESTRICTED, DENIED, AUTHORIZED };

/// Whether the system lets the game recognise its user for advertising, and by what.
class TrackingPermission {
public:
    struct Advertising {
        std::string id;
        bool trackingEnabled = false;
        std::string error;
    };

    /// The player has answered the system's own question.
    Event<TrackingStatus> answered;

    virtual ~TrackingPermission() = default;

    /// Nothing where the system doesn't ask for permission.
    virtual std::optional<TrackingStatus> Status() const = 0;
    /// Has the system ask its question.
    virtual void Request() = 0;
    /// The id that the platform gives out without asking, if it has one.
    virtual std::optional<Advertising> PlatformAdvertisingId() const = 0;
    /// The id that comes with the permission.
    virtual std::optional<std::string> Identifier() const = 0;
};

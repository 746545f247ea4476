#pragma once

#include "engine/time/DateTime.h"

#include <optional>
#include <string>

/// A message that the system shows the player at its time, whether the game runs or not.
struct LocalNotification {
    int id = 0;
    std::string group;
    std::string title, body;
    /// In UTC.
    DateTime deliveryTime;
    std::string smallIcon, largeIcon;
};

/// The system's own notifications.
class NotificationService {
public:
    /// What the player can switch on and off as one in the system's settings.
    struct Channel {
        std::string id, name, description;
    };

    virtual ~NotificationService() = default;

    virtual void Initialize(const Channel& channel) = 0;
    /// Takes the place of one with the same id.
    virtual void Schedule(LocalNotification notification) = 0;
    virtual void Cancel(int id) = 0;
    virtual void CancelAll() = 0;
    /// Clears away what has been shown.
    virtual void DismissDelivered() = 0;
    /// The one that the player has opened the game with, if any.
    virtual std::optional<int> OpenedFrom() const = 0;
};

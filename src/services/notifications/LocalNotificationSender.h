#pragma once

#include "core/SingletonBehaviour.h"

/// Has the system remind the player while the game is closed. It schedules nothing yet, so nothing is left to cancel.
class LocalNotificationSender : public SingletonBehaviour<LocalNotificationSender> {
public:
    void CancelNotification(int /*id*/) {}
};

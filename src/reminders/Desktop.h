#pragma once

#include "reminders/Reminder.h"

#include <chrono>
#include <map>
#include <memory>

struct DBusConnection;
struct DBusMessage;

/// The desktop's notifications, over the session bus. For one thread.
class Desktop {
public:
    Desktop();
    Desktop(const Desktop&) = delete;
    ~Desktop();

    /// False if there is no desktop that shows any.
    bool Show(const Reminder& reminder);
    /// Whether one of those that were shown can still be clicked.
    bool IsAnyOpen() const { return !open.empty(); }
    void CloseAll();
    /// Waits no longer than that, nor beyond a signal to the program. Gives the id of a reminder that was clicked.
    std::optional<int> AwaitClick(std::chrono::milliseconds longest);

private:
    std::optional<int> Hear(DBusMessage& message);

    struct Closing {
        void operator()(DBusConnection* connection) const;
    };
    std::unique_ptr<DBusConnection, Closing> bus;
    /// Reminders by the numbers that the desktop has given them.
    std::map<std::uint32_t, int> open;
};

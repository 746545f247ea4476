/*
 * Shows reminders through the desktop's notification service on the session bus, and finds out
 * which one was clicked. Show files the number that the service returns with the reminder's id in
 * `open`; AwaitClick later takes signals from the connection, and Hear turns their numbers back
 * into ids. Without a connection Show fails and AwaitClick merely sleeps. When the connection is
 * lost, `open` is emptied with it, so an entry there implies that `bus` is set.
 */
#include "reminders/Desktop.h"

#include <csignal>
#include <dbus/dbus.h>
#include <poll.h>
#include <utility>

namespace {

constexpr const char* serviceName = "org.freedesktop.Notifications";
constexpr const char* servicePath = "/org/freedesktop/Notifications";
// In milliseconds: how long Show may block for the service's answer.
constexpr int patience = 2000;

struct Unreferencing {
    void operator()(DBusMessage* message) const { dbus_message_unref(message); }
};
using Message = std::unique_ptr<DBusMessage, Unreferencing>;

// The service has the same name as its address on the bus and as its interface, so it is passed
// twice.
Message CallOf(const char* method) {
    return Message(dbus_message_new_method_call(serviceName, servicePath, serviceName, method));
}

/// The desktop may read markup in it.
std::string WithoutMarkup(std::string_view text) {
    std::string plain;
    for (const char letter : text)
        plain += letter == '&' ? "&amp;" : letter == '<' ? "&lt;" : letter == '>' ? "&gt;" : std::string(1, letter);
    return plain;
}

void AppendText(DBusMessageIter& arguments, const char* text) {
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_STRING, &text);
}

/// A click anywhere on it counts.
void AppendActions(DBusMessageIter& arguments) {
    // Keys and labels alternate in this list. By the notification standard, `default` is the key
    // for a click on the notification itself.
    DBusMessageIter list;
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "s", &list);
    AppendText(list, "default");
    AppendText(list, "Vantor");
    dbus_message_iter_close_container(&arguments, &list);
}

void AppendHints(DBusMessageIter& arguments, const std::string& picture) {
    DBusMessageIter list, entry, value;
    // The hints map names to variants, here with a single entry. Each container must be closed
    // before the one around it.
    dbus_message_iter_open_container(&arguments, DBUS_TYPE_ARRAY, "{sv}", &list);
    dbus_message_iter_open_container(&list, DBUS_TYPE_DICT_ENTRY, nullptr, &entry);
    AppendText(entry, "image-path");
    dbus_message_iter_open_container(&entry, DBUS_TYPE_VARIANT, "s", &value);
    AppendText(value, picture.c_str());
    dbus_message_iter_close_container(&entry, &value);
    dbus_message_iter_close_container(&list, &entry);
    dbus_message_iter_close_container(&arguments, &list);
}

} // namespace

void Desktop::Closing::operator()(DBusConnection* connection) const {
    dbus_connection_close(connection);
    dbus_connection_unref(connection);
}

Desktop::Desktop() {
    dbus_threads_init_default();
    // Only a private connection may be closed by its user, as Closing does before it gives up the
    // reference.
    bus.reset(dbus_bus_get_private(DBUS_BUS_SESSION, nullptr));
    if (!bus)
        return;
    // Otherwise libdbus would end the whole process when the session bus goes away.
    dbus_connection_set_exit_on_disconnect(bus.get(), false);
    dbus_bus_add_match(bus.get(), "type='signal',interface='org.freedesktop.Notifications'", nullptr);
}

Desktop::~Desktop() = default;

bool Desktop::Show(const Reminder& reminder) {
    if (!bus)
        return false;
    const Message call = CallOf("Notify");
    const std::string body = WithoutMarkup(reminder.body);
    // Zero asks for a new notification instead of replacing an earlier one; the -1 below leaves
    // the display time to the desktop.
    const std::uint32_t replaced = 0;
    const std::int32_t usualTime = -1;
    DBusMessageIter arguments;
    dbus_message_iter_init_append(call.get(), &arguments);
    AppendText(arguments, "Vantor");
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_UINT32, &replaced);
    AppendText(arguments, reminder.smallIcon.c_str());
    AppendText(arguments, reminder.title.c_str());
    AppendText(arguments, body.c_str());
    AppendActions(arguments);
    AppendHints(arguments, reminder.largeIcon);
    dbus_message_iter_append_basic(&arguments, DBUS_TYPE_INT32, &usualTime);

    const Message reply(dbus_connection_send_with_reply_and_block(bus.get(), call.get(), patience, nullptr));
    std::uint32_t number = 0;
    if (!reply || !dbus_message_get_args(reply.get(), nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID))
        return false;
    open[number] = reminder.id;
    return true;
}

void Desktop::CloseAll() {
    for (const auto& [number, id] : std::exchange(open, {})) {
        const Message call = CallOf("CloseNotification");
        dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        dbus_connection_send(bus.get(), call.get(), nullptr);
    }
    // The calls above were only queued, without awaiting replies, so they have to be pushed out
    // before the connection closes.
    if (bus)
        dbus_connection_flush(bus.get());
}

std::optional<int> Desktop::AwaitClick(std::chrono::milliseconds longest) {
    int socket = -1;
    if (bus)
        dbus_connection_get_unix_fd(bus.get(), &socket);
    // What has arrived during a call waits in the queue, and no longer in the socket.
    if (!bus || dbus_connection_get_dispatch_status(bus.get()) != DBUS_DISPATCH_DATA_REMAINS) {
        // Without a bus the socket stays -1, which ppoll skips, leaving a plain sleep. 1500 ms
        // become 1 s and 500,000,000 ns.
        pollfd watched{socket, POLLIN, 0};
        const timespec time{longest.count() / 1000, longest.count() % 1000 * 1'000'000};
        // This empty mask holds only during ppoll, so a signal that the caller keeps blocked is
        // delivered here and cuts the wait short.
        sigset_t none;
        sigemptyset(&none);
        ppoll(&watched, 1, &time, &none);
    }
    if (bus && !dbus_connection_read_write(bus.get(), 0)) {
        bus.reset();
        open.clear();
    }
    // The first click ends the loop. Messages behind it stay queued, and the next call then skips
    // its wait.
    while (const Message message{bus ? dbus_connection_pop_message(bus.get()) : nullptr})
        if (const std::optional<int> clicked = Hear(*message))
            return clicked;
    return std::nullopt;
}

std::optional<int> Desktop::Hear(DBusMessage& message) {
    const bool isClicked = dbus_message_is_signal(&message, serviceName, "ActionInvoked");
    std::uint32_t number = 0;
    if ((!isClicked && !dbus_message_is_signal(&message, serviceName, "NotificationClosed")) ||
        !dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID))
        return std::nullopt;
    // Clicked or closed, the entry is taken out, so a notification yields one click at most.
    // Numbers of other programs' notifications aren't found.
    const auto found = open.extract(number);
    return isClicked && found ? std::optional(found.mapped()) : std::nullopt;
}

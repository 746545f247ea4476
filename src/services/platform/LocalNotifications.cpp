#include "services/platform/LocalNotifications.h"

#include "engine/assets/Content.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/time/Time.h"
#include "reminders/Desktop.h"
#include "reminders/Waiting.h"

#include <chrono>

namespace {

std::int64_t SecondsOf(DateTime moment) {
    return moment.UnixMilliseconds() / 1000;
}

std::string PictureOf(const std::string& icon) {
    const std::string path = Content::Locate(fmt::format("Services/{}.png", icon));
    return path.empty() ? path : std::filesystem::absolute(path).string();
}

} // namespace

LocalNotifications::LocalNotifications(std::filesystem::path dataFolder, bool isShowing)
    : folder(std::move(dataFolder)) {
    if (!folder.empty()) {
        Waiting::End(folder);
        for (const Reminder& each : Reminder::Read(Files::ReadText(folder / Reminder::fileName).value_or("")))
            if (each.due > SecondsOf(Time::UtcNow()))
                scheduled[each.id] = each;
    }
    if (isShowing)
        shower = std::jthread([this](const std::stop_token& stop) { Run(stop); });
}

LocalNotifications::~LocalNotifications() = default;

void LocalNotifications::Schedule(LocalNotification notification) {
    const std::lock_guard lock(mutex);
    scheduled[notification.id] = {notification.id,
                                  notification.title,
                                  notification.body,
                                  PictureOf(notification.smallIcon),
                                  PictureOf(notification.largeIcon),
                                  SecondsOf(notification.deliveryTime)};
    Store();
}

void LocalNotifications::Cancel(int id) {
    const std::lock_guard lock(mutex);
    if (scheduled.erase(id))
        Store();
}

void LocalNotifications::CancelAll() {
    const std::lock_guard lock(mutex);
    scheduled.clear();
    Store();
}

void LocalNotifications::DismissDelivered() {
    const std::lock_guard lock(mutex);
    mustDismiss = true;
}

std::map<int, Reminder> LocalNotifications::Scheduled() const {
    const std::lock_guard lock(mutex);
    return scheduled;
}

void LocalNotifications::Store() const {
    if (folder.empty())
        return;
    std::vector<Reminder> reminders;
    for (const auto& [id, reminder] : scheduled)
        reminders.push_back(reminder);
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    if (const std::string file = folder / Reminder::fileName; !Files::Write(file, Reminder::Write(reminders)))
        Log::Warning(fmt::format("{}: the reminders can't be written", file));
}

void LocalNotifications::Run(const std::stop_token& stop) {
    constexpr std::chrono::milliseconds pace(250);
    Desktop desktop;
    while (!stop.stop_requested()) {
        for (const Reminder& reminder : TakeDue())
            Show(desktop, reminder);
        if (desktop.AwaitClick(std::chrono::milliseconds(0)))
            Device::ComeToFront();
        std::unique_lock lock(mutex);
        if (std::exchange(mustDismiss, false))
            desktop.CloseAll();
        changed.wait_for(lock, stop, pace, [] { return false; });
    }
}

std::vector<Reminder> LocalNotifications::TakeDue() {
    const std::lock_guard lock(mutex);
    const std::int64_t now = std::time(nullptr);
    std::vector<Reminder> due;
    std::erase_if(scheduled, [&](const auto& entry) {
        if (entry.second.due > now)
            return false;
        due.push_back(entry.second);
        return true;
    });
    if (!due.empty())
        Store();
    return due;
}

/// Who plays needs no reminder to do so.
void LocalNotifications::Show(Desktop& desktop, const Reminder& reminder) {
    if (!Device::HasFocus() && !desktop.Show(reminder))
        Log::Info(fmt::format("Reminder: {} | {}", reminder.title, reminder.body));
}

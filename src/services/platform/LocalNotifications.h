#pragma once

#include "reminders/Reminder.h"
#include "services/platform/NotificationService.h"

#include <condition_variable>
#include <filesystem>
#include <map>
#include <mutex>
#include <thread>

class Desktop;

/// Keeps the schedule in the data folder. While the game runs in a window, a thread of its own hands to the desktop
/// what falls due, also while no frames run; once the game is closed, a program that has waited for that does.
class LocalNotifications final : public NotificationService {
public:
    /// What a click on a notification has started the game with.
    static inline std::optional<int> openedFrom;

    /// Without a folder it keeps the schedule for as long as the game runs.
    explicit LocalNotifications(std::filesystem::path dataFolder, bool isShowing = false);
    ~LocalNotifications() override;

    void Initialize(const Channel&) override {}
    void Schedule(LocalNotification notification) override;
    void Cancel(int id) override;
    void CancelAll() override;
    void DismissDelivered() override;
    std::optional<int> OpenedFrom() const override { return openedFrom; }

    std::map<int, Reminder> Scheduled() const;

private:
    void Store() const;
    void Run(const std::stop_token& stop);
    std::vector<Reminder> TakeDue();
    static void Show(Desktop& desktop, const Reminder& reminder);

    const std::filesystem::path folder;
    mutable std::mutex mutex;
    std::condition_variable_any changed;
    std::map<int, Reminder> scheduled;
    bool mustDismiss = false;
    std::jthread shower;
};

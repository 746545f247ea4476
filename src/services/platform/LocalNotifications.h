#pragma once

#include "services/platform/NotificationService.h"

#include <map>

/// Keeps the schedule for as long as the game runs, and shows nothing yet.
class LocalNotifications final : public NotificationService {
public:
    void Initialize(const Channel&) override {}
    void Schedule(LocalNotification notification) override { scheduled[notification.id] = std::move(notification); }
    void Cancel(int id) override { scheduled.erase(id); }
    void DismissDelivered() override {}
    std::optional<int> OpenedFrom() const override { return std::nullopt; }

    const std::map<int, LocalNotification>& Scheduled() const { return scheduled; }

private:
    std::map<int, LocalNotification> scheduled;
};

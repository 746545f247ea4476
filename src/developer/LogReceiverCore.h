#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Component.h"

#include <deque>
#include <mutex>

/// Keeps the latest lines of the log, which come from any thread, for the main thread.
class LogReceiverCore : public Component {
public:
    static constexpr std::size_t mostLogs = 25'000;

    /// There are new ones.
    static inline Event<> OnLogsReceived;

    void OnCreate() override;
    void OnLateFrame() override;

    const std::deque<LogEntry>& GetLogs() const { return logs; }

private:
    void CaptureLogThread(const LogEntry& entry);

    std::mutex mutex;
    std::vector<LogEntry> threadedLogs;
    std::deque<LogEntry> logs;
};

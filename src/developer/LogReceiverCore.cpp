/*
 * Collects log entries under a lock on whichever thread logs them, and moves them once a frame
 * into a deque that is read without one.
 */
#include "developer/LogReceiverCore.h"

void LogReceiverCore::OnCreate() {
    Log::received.Add(this, &LogReceiverCore::CaptureLogThread);
}

void LogReceiverCore::CaptureLogThread(const LogEntry& entry) {
    const std::lock_guard lock(mutex);
    threadedLogs.push_back(entry);
}

void LogReceiverCore::OnLateFrame() {
    std::vector<LogEntry> fresh;
    {
        const std::lock_guard lock(mutex);
        // Swapping keeps the lock short, so logging threads need not wait while the entries are
        // moved on.
        fresh.swap(threadedLogs);
    }
    if (fresh.empty())
        return;
    logs.insert(logs.end(), std::make_move_iterator(fresh.begin()), std::make_move_iterator(fresh.end()));
    if (logs.size() > mostLogs)
        logs.erase(logs.begin(), logs.end() - mostLogs);
    // Raised outside the lock, as a listener that logs would otherwise wait for a mutex its own
    // thread holds.
    OnLogsReceived.Raise();
}

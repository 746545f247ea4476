#include "net/transport/MainThreadDispatcher.h"

#include <deque>
#include <mutex>

namespace {

// Not in the component: handles to it belong to the main thread, and workers must not follow them.
std::recursive_mutex mutex;
std::deque<std::function<void()>> actions;

} // namespace

void MainThreadDispatcher::RunOnMainThread(std::function<void()> action) {
    const std::lock_guard lock(mutex);
    actions.push_back(std::move(action));
}

void MainThreadDispatcher::Log(std::string text) {
    RunOnMainThread([text = std::move(text)] { Log::Info(text); });
}

void MainThreadDispatcher::LogError(std::string text) {
    RunOnMainThread([text = std::move(text)] { Log::Error(text); });
}

void MainThreadDispatcher::LogException(std::string text) {
    RunOnMainThread([text = std::move(text)] { Log::Exception(text); });
}

void MainThreadDispatcher::OnFrame() {
    const std::lock_guard lock(mutex);
    while (!actions.empty()) {
        const std::function<void()> action = std::move(actions.front());
        actions.pop_front();
        if (action)
            action();
    }
}

void MainThreadDispatcher::OnQuit() {
    const std::lock_guard lock(mutex);
    actions.clear();
}

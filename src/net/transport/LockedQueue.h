#pragma once

#include <deque>
#include <mutex>
#include <optional>

/// Hands things from one thread to another, oldest first.
template<class T>
class LockedQueue {
public:
    void Enqueue(T item) {
        const std::lock_guard lock(mutex);
        items.push_back(std::move(item));
    }

    std::optional<T> Dequeue() {
        const std::lock_guard lock(mutex);
        if (items.empty())
            return std::nullopt;
        std::optional<T> oldest = std::move(items.front());
        items.pop_front();
        return oldest;
    }

    std::size_t Count() const {
        const std::lock_guard lock(mutex);
        return items.size();
    }

private:
    mutable std::mutex mutex;
    std::deque<T> items;
};

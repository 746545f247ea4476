#pragma once

#include <deque>
#include <utility>

/// A queue that forgets its oldest entries beyond a limit, such as a chat's history. For the main thread.
template<class T>
class FixedSizedQueue {
public:
    int Limit;

    explicit FixedSizedQueue(int limit) : Limit(limit) {}

    void Enqueue(T item) {
        items.push_back(std::move(item));
        while (!items.empty() && Count() > Limit)
            items.pop_front();
    }

    bool TryDequeue(T& item) {
        if (items.empty())
            return false;
        item = std::move(items.front());
        items.pop_front();
        return true;
    }

    int Count() const { return int(items.size()); }
    void Clear() { items.clear(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }

private:
    std::deque<T> items;
};

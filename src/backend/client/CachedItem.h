#pragma once

#include "engine/base/Log.h"
#include "engine/time/Time.h"

#include <functional>
#include <optional>

/// A value that goes stale after a time. With an `UpdateFunc` it renews itself when it is next read.
template<class T>
class CachedItem {
public:
    CachedItem() = default;
    explicit CachedItem(T item) : item(std::move(item)) {}
    explicit CachedItem(std::function<T()> update, std::optional<T> item = {})
        : UpdateFunc(std::move(update)), item(std::move(item)) {}

    double TotalSeconds() const { return (Time::UtcNow() - LastUpdate).TotalSeconds(); }
    bool ShouldUpdate() const { return TotalSeconds() > CacheTimeSeconds; }
    bool HasValue() const { return item.has_value(); }

    /// The stale value where none can be made; nothing if there never was one.
    const std::optional<T>& Item() {
        if (HasValue() && !ShouldUpdate())
            Log::Info("No need to update cached item!");
        else
            TryToUpdate();
        return item;
    }

    void SetItem(T value) {
        LastUpdate = Time::UtcNow();
        item = std::move(value);
    }

    int CacheTimeSeconds = 120;
    DateTime LastUpdate = Time::UtcNow();
    std::function<T()> UpdateFunc;
    std::function<void(const std::optional<T>& before, const T& after)> AfterUpdateFunc;

private:
    void TryToUpdate() {
        Log::Info("Try to update cached item...");
        if (!UpdateFunc)
            return Log::Info("Update function not found...");
        try {
            const std::optional<T> before = item;
            SetItem(UpdateFunc());
            if (AfterUpdateFunc)
                AfterUpdateFunc(before, *item);
        } catch (const std::exception& error) {
            Log::Error(error.what());
        }
    }

    std::optional<T> item;
};

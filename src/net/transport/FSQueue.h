#pragma once

#include "core/JsonExtensions.h"
#include "engine/base/Files.h"
#include "net/transport/QueueFiles.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>

/// A queue of records that survives a restart: each entry is also a JSON file, until `DeleteFiles`. Entries beyond the
/// limit wait on the disk for `CheckDisk`. An entry is known by its pointer.
template<class T>
class FSQueue {
public:
    using Item = std::shared_ptr<T>;

    /// The most entries in memory; no limit when it is 0 or less.
    const int MaxQueueSize;
    bool ReloadIsNeeded = false;

    FSQueue(std::filesystem::path basePath, int maxSize) : MaxQueueSize(maxSize), files(std::move(basePath)) { Load(); }

    bool CanAdd(int count) const { return MaxQueueSize <= 0 || Count() + count <= MaxQueueSize; }

    /// A file that is no entry is logged and left where it is.
    void Load() {
        const std::lock_guard lock(mutex);
        if (!CanAdd(1)) {
            Log::Error("Trying to load but no room in queue...");
            return;
        }
        const std::vector<std::string> stored = files.List();
        const int countBefore = Count();
        ReloadIsNeeded = false;
        for (const std::string& path : stored) {
            if (!CanAdd(1)) {
                ReloadIsNeeded = true;
                break;
            }
            LoadFile(path);
        }
        const int loaded = Count() - countBefore;
        Log::Info(fmt::format("Total files: {}. Loaded {} files. Remaining: {}", stored.size(), loaded,
                              std::ssize(stored) - loaded));
    }

    void CheckDisk() {
        const std::lock_guard lock(mutex);
        if (ReloadIsNeeded && CanAdd(MaxQueueSize / 2)) {
            Log::Info("Checking disk now...");
            Load();
        }
    }

    void Enqueue(const Item& item) {
        const std::lock_guard lock(mutex);
        if (paths.contains(item)) {
            queue.push_back(item);
            return;
        }
        const std::string path = files.Save(JsonExtensions::GetJsonString(*item));
        if (CanAdd(1))
            Add(item, path);
        else
            ReloadIsNeeded = true;
        Log::Info("Started saving file: " + path);
    }

    void Enqueue(const std::vector<Item>& items) {
        for (const Item& item : items)
            Enqueue(item);
    }

    void DeleteFiles(const std::vector<Item>& items) {
        const std::lock_guard lock(mutex);
        for (const Item& item : items) {
            if (auto known = paths.extract(item))
                files.Delete(known.mapped());
            else
                Log::Error("Can't delete: item not found in queue!");
        }
    }

    /// Takes entries out of memory until they count `maxCount` together. Their files stay.
    std::vector<Item> GetItems(int maxCount, const std::function<int(const T&)>& countOf = {}) {
        if (maxCount < 0)
            throw std::invalid_argument("count cannot be < 0");
        const std::lock_guard lock(mutex);
        std::vector<Item> taken;
        Item item;
        for (int total = 0; total < maxCount && TryDequeue(item); total += countOf ? countOf(*item) : 1)
            taken.push_back(item);
        return taken;
    }

    bool TryDequeue(Item& item) {
        if (queue.empty())
            return false;
        item = std::move(queue.front());
        queue.pop_front();
        return true;
    }

    /// Empties the memory only.
    void Clear() { queue.clear(); }
    std::vector<Item> ToList() const { return {queue.begin(), queue.end()}; }
    std::deque<Item>& GetQueue() { return queue; }
    int Count() const { return int(queue.size()); }

private:
    void Add(const Item& item, const std::string& path) {
        paths[item] = path;
        queue.push_back(item);
    }

    void LoadFile(const std::string& path) {
        if (std::ranges::any_of(paths, [&](const auto& known) { return known.second == path; }))
            return;
        const Bytes text = Files::Read(path).value_or(Bytes());
        if (std::optional<T> entry = JsonExtensions::ParseJson<T>(AsText(text)))
            Add(std::make_shared<T>(std::move(*entry)), path);
    }

    QueueFiles files;
    std::deque<Item> queue;
    std::map<Item, std::string> paths;
    std::recursive_mutex mutex;
};

#pragma once

#include "engine/documents/Json.h"

#include <condition_variable>
#include <filesystem>
#include <map>
#include <thread>

/// Notes what happens as JSON, one line each, in files of one folder. A thread of its own writes them, so nobody waits
/// for the disk. A file that has reached its size becomes NAME.old.jsonl, and a new one begins.
class JsonLines {
public:
    static constexpr std::size_t usualSize = 1 << 20;

    /// Without a folder it keeps nothing.
    explicit JsonLines(std::filesystem::path folder, std::size_t mostBytes = usualSize)
        : folder(std::move(folder)), mostBytes(mostBytes) {}
    /// Writes what is left.
    ~JsonLines();

    /// Puts the time before the other members, and the line at the end of NAME.jsonl.
    void Add(const std::string& name, const Json& line);
    /// Returns when all that was added is in its file.
    void Flush();

private:
    using Texts = std::map<std::string, std::string>;

    void Run(const std::stop_token& stop);
    void Write(const std::string& name, std::string_view text) const;

    const std::filesystem::path folder;
    const std::size_t mostBytes;
    std::mutex mutex;
    std::condition_variable_any changed;
    /// By the names of their files.
    Texts waiting;
    bool isWriting = false;
    std::jthread writer;
};

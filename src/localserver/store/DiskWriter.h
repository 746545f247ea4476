#pragma once

#include <filesystem>
#include <thread>

/// Carries what a database has committed over into its file, every second and on a thread of its own: it waits for the
/// disk, and all races would wait with it.
class DiskWriter {
public:
    explicit DiskWriter(const std::filesystem::path& file);

private:
    std::jthread thread;
};

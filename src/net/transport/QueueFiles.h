#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <string>
#include <vector>

/// The folder behind an `FSQueue`. Files are written and deleted in the background, in the order of the calls, so a
/// delete never overtakes the write of its file. The destructor waits for what is still to do.
class QueueFiles {
public:
    explicit QueueFiles(std::filesystem::path folder);

    /// Starts to write a file under a new name, and gives its path.
    std::string Save(std::string text);
    void Delete(std::string path);
    /// The files as they are once all writes and deletes so far are done.
    std::vector<std::string> List();

private:
    void InBackground(std::function<void()> work);

    std::filesystem::path folder;
    std::future<void> lastWork;
};

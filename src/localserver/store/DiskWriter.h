#pragma once

#include <thread>

class Database;

/// Carries what a database has committed over into its file once the log has grown long, on a thread of its own: it
/// waits for the disk, and all races would wait with it. Not after each commit, since the next one then begins the log
/// anew, which waits for the disk as well.
class DiskWriter {
public:
    explicit DiskWriter(const Database& database, int pagesWorthWriting = 16'000);

private:
    std::jthread thread;
};

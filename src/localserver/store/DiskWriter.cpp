#include "localserver/store/DiskWriter.h"

#include <condition_variable>
#include <memory>
#include <mutex>
#include <sqlite3.h>

namespace {

// SQLite's function for this never learns that there is a log: unlike the statement, it doesn't read the file first.
void EmptyLog(sqlite3& database) {
    sqlite3_exec(&database, "PRAGMA wal_checkpoint(PASSIVE)", nullptr, nullptr, nullptr);
}

void WriteUntilStopped(const std::stop_token& stop, const std::shared_ptr<sqlite3>& database) {
    constexpr std::chrono::seconds interval(1);
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any never;
    do {
        never.wait_for(lock, stop, interval, [] { return false; });
        EmptyLog(*database);
    } while (!stop.stop_requested());
}

} // namespace

DiskWriter::DiskWriter(const std::filesystem::path& file) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    const std::shared_ptr<sqlite3> database(opened, sqlite3_close);
    // Without it, the database's own connection does the work once there is much of it.
    if (result != SQLITE_OK)
        return;
    EmptyLog(*database);
    thread = std::jthread(WriteUntilStopped, database);
}

#include "localserver/store/DiskWriter.h"

#include <condition_variable>
#include <memory>
#include <mutex>
#include <sqlite3.h>

namespace {

void WriteUntilStopped(const std::stop_token& stop, const std::filesystem::path& file) {
    constexpr std::chrono::seconds interval(1);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    const std::unique_ptr<sqlite3, decltype(&sqlite3_close)> connection(opened, sqlite3_close);
    // Without it, the database's own connection does the work once there is much of it.
    if (result != SQLITE_OK)
        return;
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any never;
    while (!stop.stop_requested()) {
        never.wait_for(lock, stop, interval, [] { return false; });
        sqlite3_wal_checkpoint_v2(opened, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    }
}

} // namespace

DiskWriter::DiskWriter(const std::filesystem::path& file) : thread(WriteUntilStopped, file) {}

#include "localserver/store/DiskWriter.h"

#include "localserver/store/Database.h"

#include <condition_variable>
#include <mutex>
#include <sqlite3.h>

namespace {

// SQLite's function for this never learns that there is a log: unlike the statement, it doesn't read the file first.
void EmptyLog(sqlite3& connection) {
    sqlite3_exec(&connection, "PRAGMA wal_checkpoint(PASSIVE)", nullptr, nullptr, nullptr);
}

} // namespace

DiskWriter::DiskWriter(const Database& database, int pagesWorthWriting) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(database.file.c_str(), &opened);
    const std::shared_ptr<sqlite3> connection(opened, sqlite3_close);
    // Without it, the database does the work itself once there is far too much of it.
    if (result != SQLITE_OK)
        return;
    EmptyLog(*connection);
    thread = std::jthread([&database, pagesWorthWriting, connection](const std::stop_token& stop) {
        constexpr std::chrono::seconds interval(1);
        std::mutex mutex;
        std::unique_lock lock(mutex);
        std::condition_variable_any never;
        do {
            never.wait_for(lock, stop, interval, [] { return false; });
            if (database.pagesInLog >= pagesWorthWriting)
                EmptyLog(*connection);
        } while (!stop.stop_requested());
    });
}

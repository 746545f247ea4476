#include "localserver/store/Database.h"

#include "engine/base/PrivateFile.h"

#include <cerrno>
#include <sqlite3.h>

namespace {

Database::Row CurrentRow(sqlite3_stmt* statement) {
    Database::Row row;
    for (int column = 0; column < sqlite3_data_count(statement); ++column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        row.emplace_back(text ? text : "");
    }
    return row;
}

int OnCommit(void* pagesInLog, sqlite3* connection, const char* schema, int pages) {
    *static_cast<std::atomic<int>*>(pagesInLog) = pages;
    // Peers write faster than `DiskWriter`, or there is none. The log must not fill the disk.
    constexpr int farTooMany = 64'000;
    if (pages > farTooMany)
        sqlite3_wal_checkpoint(connection, schema);
    return SQLITE_OK;
}

} // namespace

Database::Database(const std::filesystem::path& file, std::span<const char* const> migrations)
    : file(file), connection(nullptr, sqlite3_close) {
    if (const auto made = WritePrivateFile(file, "", IfPresent::Keep); !made)
        throw std::runtime_error(made.error());
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    connection.reset(opened);
    Check(result);

    // Each running game may have a server of its own on this file.
    constexpr int longestWaitMilliseconds = 5000;
    sqlite3_busy_timeout(opened, longestWaitMilliseconds);
    // A commit then doesn't wait for the disk, which would hold up the races on the same thread. Where the switch
    // fails, another server is just making it.
    sqlite3_exec(opened, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL", nullptr, nullptr, nullptr);
    sqlite3_wal_hook(opened, OnCommit, &pagesInLog);
    InTransaction([&] { Migrate(migrations); });
}

void Database::Migrate(std::span<const char* const> migrations) {
    const size_t version = std::stoul(Run("PRAGMA user_version")[0]);
    if (version > migrations.size())
        throw std::runtime_error(file.string() + " was written by a later version of the server");
    for (const char* migration : migrations.subspan(version))
        RunScript(migration);
    RunScript("PRAGMA user_version = " + std::to_string(migrations.size()));
}

void Database::RunScript(const std::string& statements) {
    Check(sqlite3_exec(connection.get(), statements.c_str(), nullptr, nullptr, nullptr));
}

Database::Row Database::Run(const char* statement, std::initializer_list<Value> values) {
    std::vector<Row> rows = Rows(statement, values);
    return rows.empty() ? Row() : std::move(rows.front());
}

/// Reading a statement's text takes longer than most of them run.
sqlite3_stmt* Database::Prepare(const char* statement) {
    if (const auto known = prepared.find(statement); known != prepared.end())
        return known->second.get();
    sqlite3_stmt* made = nullptr;
    Check(sqlite3_prepare_v2(connection.get(), statement, -1, &made, nullptr));
    return prepared.try_emplace(statement, made, sqlite3_finalize).first->second.get();
}

std::vector<Database::Row> Database::Rows(const char* statement, std::initializer_list<Value> values) {
    sqlite3_stmt* const running = Prepare(statement);
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> ending(running, sqlite3_reset);
    for (int place = 1; const Value& value : values) {
        if (const std::string* text = std::get_if<std::string>(&value))
            Check(sqlite3_bind_text(running, place++, text->data(), int(text->size()), SQLITE_STATIC));
        else if (const double* fraction = std::get_if<double>(&value))
            Check(sqlite3_bind_double(running, place++, *fraction));
        else
            Check(sqlite3_bind_int64(running, place++, std::get<int64_t>(value)));
    }

    std::vector<Row> rows;
    int result = SQLITE_OK;
    while ((result = sqlite3_step(running)) == SQLITE_ROW)
        rows.push_back(CurrentRow(running));
    Check(result);
    return rows;
}

void Database::InTransaction(const std::function<void()>& work) {
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void Database::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE)
        return;
    // Where the log's index can't grow, SQLite speaks of an I/O error.
    if (result == SQLITE_FULL || (result == SQLITE_IOERR && sqlite3_system_errno(connection.get()) == ENOSPC))
        throw DiskFull(file.string() + ": the disk is full");
    throw std::runtime_error(file.string() + ": " + sqlite3_errmsg(connection.get()));
}

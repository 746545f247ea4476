/*
 * Wraps one SQLite connection: statements are prepared, bound, stepped once and finalized within a
 * single `Run`, and each result code that matters passes through `Check`, which throws.
 */
#include "localserver/Database.h"

#include "engine/base/PrivateFile.h"

#include <sqlite3.h>
#include <stdexcept>

Database::Database(const std::filesystem::path& file) : file(file), connection(nullptr, sqlite3_close) {
    // Creates the file before SQLite would, so that it is private from the start. An existing
    // database is kept, and SQLite takes an empty file as a new one.
    if (const auto made = WritePrivateFile(file, "", IfPresent::Keep); !made)
        throw std::runtime_error(made.error());
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.c_str(), &opened);
    // Comes before the check: even a failed open can give a handle, which holds the error message
    // and must be closed.
    connection.reset(opened);
    Check(result);

    // Each running game may have a server of its own on this file.
    constexpr int longestWaitMilliseconds = 5000;
    sqlite3_busy_timeout(opened, longestWaitMilliseconds);
}

Database::Row Database::Run(const char* statement, std::initializer_list<Value> values) {
    sqlite3_stmt* prepared = nullptr;
    Check(sqlite3_prepare_v2(connection.get(), statement, -1, &prepared, nullptr));
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> ending(prepared, sqlite3_finalize);
    for (int place = 1; const Value& value : values) {
        // SQLite counts places from 1. `SQLITE_STATIC` makes no copy of the text, which is fine as
        // the values outlive the statement.
        if (const std::string* text = std::get_if<std::string>(&value))
            Check(sqlite3_bind_text(prepared, place++, text->data(), int(text->size()), SQLITE_STATIC));
        else
            Check(sqlite3_bind_int64(prepared, place++, std::get<int64_t>(value)));
    }

    Check(sqlite3_step(prepared));
    Row row;
    // The count is 0 when the step gave no row. NULL becomes an empty string.
    for (int column = 0; column < sqlite3_data_count(prepared); ++column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
        row.emplace_back(text ? text : "");
    }
    return row;
}

void Database::InTransaction(const std::function<void()>& work) {
    // Takes the write lock at once, so no other connection can write between the work's reads and
    // its writes. It stands outside the `try`, as a failed start leaves nothing to roll back.
    // Transactions can't be nested.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        // Bypasses `Run`, so that a failing rollback can't replace the first exception.
        sqlite3_exec(connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void Database::Check(int result) const {
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
        throw std::runtime_error(file.string() + ": " + sqlite3_errmsg(connection.get()));
}

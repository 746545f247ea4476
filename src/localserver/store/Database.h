#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

/// Nothing of the transaction has been stored.
struct DiskFull : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// An SQLite file that only its owner can read. Every failure throws. One thread at a time.
class Database {
public:
    using Value = std::variant<int64_t, double, std::string>;
    using Row = std::vector<std::string>;

    /// The file's version is the number of `migrations` that it has been through; the others are run now. A file of a
    /// later version is refused.
    Database(const std::filesystem::path& file, std::span<const char* const> migrations);

    /// Runs one statement with the values in place of its question marks. Gives the first row; empty when there is
    /// none.
    Row Run(const char* statement, std::initializer_list<Value> values = {});
    /// The same, with all rows.
    std::vector<Row> Rows(const char* statement, std::initializer_list<Value> values = {});

    /// All of `work` takes effect, or nothing of it when it throws.
    void InTransaction(const std::function<void()>& work);

    const std::filesystem::path file;
    /// What is committed goes into a log beside the file first. Any thread may ask how long that is.
    std::atomic<int> pagesInLog = 0;

private:
    void Migrate(std::span<const char* const> migrations);
    void RunScript(const std::string& statements);
    sqlite3_stmt* Prepare(const char* statement);
    void Check(int result) const;

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
    /// By their text.
    std::map<std::string, std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>, std::less<>> prepared;
};

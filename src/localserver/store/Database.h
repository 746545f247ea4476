#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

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

private:
    void Migrate(std::span<const char* const> migrations);
    void RunScript(const std::string& statements);
    void Check(int result) const;

    std::filesystem::path file;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
};

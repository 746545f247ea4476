#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

/// An SQLite file that only its owner can read. Every failure throws. One thread at a time.
class Database {
public:
    using Value = std::variant<int64_t, std::string>;
    using Row = std::vector<std::string>;

    explicit Database(const std::filesystem::path& file);

    /// Runs one statement with the values in place of its question marks. Gives the first row; empty when there is
    /// none.
    Row Run(const char* statement, std::initializer_list<Value> values = {});

    /// All of `work` takes effect, or nothing of it when it throws.
    void InTransaction(const std::function<void()>& work);

private:
    void Check(int result) const;

    std::filesystem::path file;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
};

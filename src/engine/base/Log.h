#pragma once

#include "engine/base/Event.h"

#include <fmt/core.h>

#include <string>
#include <string_view>

enum class LogKind { Log, Warning, Error, Assert, Exception };

struct LogEntry {
    std::string message;
    /// Where an exception was caught: type, callback and object.
    std::string stack;
    LogKind kind = LogKind::Log;

    bool IsError() const { return kind >= LogKind::Error; }
};

/// The program's log. It can be written from any thread.
namespace Log {

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);
void Exception(std::string_view text, std::string_view origin = {});
/// Logs the exception that is being handled. Call it inside a `catch`.
void CaughtException(std::string_view origin);

/// Raised on the thread that logs, but never on two at once.
extern Event<const LogEntry&> received;
/// Entries of a lesser kind are told to listeners but not printed.
inline LogKind leastPrinted = LogKind::Warning;
/// Begins each printed line, if set.
inline std::string (*stamp)() = nullptr;

} // namespace Log

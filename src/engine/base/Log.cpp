/*
 * Prints entries to stderr and passes them on to the listeners of received. The public functions
 * end in Write, which prints first and then raises the event under a lock, one entry at a time. A
 * flag for each thread keeps a listener's own logging from raising the event again.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>

Event<const LogEntry&> Log::received;

namespace {

std::mutex logLock;
// Also keeps a thread from taking logLock a second time, which would hang.
thread_local bool isTelling = false;

std::string_view PrefixOf(LogKind kind) {
    switch (kind) {
    case LogKind::Log:
        return "";
    case LogKind::Warning:
        return "warning: ";
    default:
        return "error: ";
    }
}

void Print(const LogEntry& entry) {
    if (entry.kind < Log::leastPrinted)
        return;
    const std::string origin = entry.stack.empty() ? "" : fmt::format(" (in {})", entry.stack);
    const std::string stamp = Log::stamp ? Log::stamp() : "";
    const std::string line = fmt::format("{}{}{}{}\n", stamp, PrefixOf(entry.kind), entry.message, origin);
    // One call for the whole line, so that lines of several threads don't mix.
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void Write(LogKind kind, std::string_view text, std::string_view origin = {}) {
    const LogEntry entry{std::string(text), std::string(origin), kind};
    Print(entry);
    // What a listener logs is only printed, or it would hear itself without end.
    if (isTelling)
        return;
    const std::lock_guard lock(logLock);
    isTelling = true;
    try {
        Log::received.Raise(entry);
    } catch (...) {
        // The flag is still set, so this entry is printed but not told to the listener that
        // failed.
        Log::CaughtException("a listener of the log");
    }
    isTelling = false;
}

} // namespace

void Log::Info(std::string_view text) {
    Write(LogKind::Log, text);
}

void Log::Warning(std::string_view text) {
    Write(LogKind::Warning, text);
}

void Log::Error(std::string_view text) {
    Write(LogKind::Error, text);
}

void Log::Exception(std::string_view text, std::string_view origin) {
    Write(LogKind::Exception, text, origin);
}

void Log::CaughtException(std::string_view origin) {
    try {
        // Throws the current exception again to learn its type. With none being handled, this
        // would end the program.
        throw;
    } catch (const std::exception& error) {
        Exception(error.what(), origin);
    } catch (...) {
        Exception("an exception of an unknown type", origin);
    }
}

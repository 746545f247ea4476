/*
 * Uses a lock on a file in the data folder to let one program wait at a time, and to find that
 * program's process when it should end.
 */
#include "reminders/Waiting.h"

#include <csignal>
#include <fcntl.h>

namespace {

constexpr const char* lockName = "reminders.lock";

} // namespace

std::optional<Waiting> Waiting::Begin(const std::filesystem::path& dataFolder) {
    Descriptor file(open((dataFolder / lockName).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600));
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET};
    // F_SETLK doesn't wait: if another process holds the lock, it fails at once. The lock lasts
    // while the returned object keeps the file open.
    if (!file || fcntl(file.Number(), F_SETLK, &lock) != 0)
        return std::nullopt;
    return Waiting(std::move(file));
}

void Waiting::End(const std::filesystem::path& dataFolder) {
    const Descriptor file(open((dataFolder / lockName).c_str(), O_RDWR | O_CLOEXEC));
    struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET};
    // The system knows who holds the lock, so no stale number can end a stranger.
    if (file && fcntl(file.Number(), F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK && lock.l_pid > 0)
        kill(lock.l_pid, SIGTERM);
}

/*
 * Waits on a thread of its own for the signal of a second start and brings the window to the
 * front.
 */
#include "app/SecondStarts.h"

#include "engine/device/Device.h"

#include <csignal>
#include <fcntl.h>

SecondStarts::SecondStarts() {
    // A browser that the game opens would keep the lock.
    constexpr int lockOfPlay = 9;
    fcntl(lockOfPlay, F_SETFD, FD_CLOEXEC);

    sigset_t calls;
    sigemptyset(&calls);
    sigaddset(&calls, SIGURG);
    // Threads inherit this mask, so the signal stays pending until sigtimedwait takes it.
    pthread_sigmask(SIG_BLOCK, &calls, nullptr);
    listener = std::jthread([calls](const std::stop_token& stop) {
        // Waking every 250 ms lets the thread notice a stop request.
        constexpr timespec pace{.tv_sec = 0, .tv_nsec = 250'000'000};
        while (!stop.stop_requested())
            if (sigtimedwait(&calls, nullptr, &pace) == SIGURG)
                Device::ComeToFront();
    });
}

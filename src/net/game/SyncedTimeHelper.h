#pragma once

#include "engine/time/DateTime.h"

/// Corrects the time stamps that others get to see, when the device's clock is more than a minute off the backend's.
class SyncedTimeHelper {
public:
    /// Takes the backend's time of a login reply, in ticks. 0 changes nothing.
    static void Initialize(int64_t serverTicks);
    static DateTime GetSyncedUtcTime();

private:
    static inline float timeDifference = 0;
};

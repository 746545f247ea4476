/*
 * Remembers how far the device's clock is from the backend's and adds that to the current time if
 * it matters.
 */
#include "net/game/SyncedTimeHelper.h"

#include "backend/data/Shared.h"
#include "engine/time/Time.h"

#include <cmath>

void SyncedTimeHelper::Initialize(int64_t serverTicks) {
    if (serverTicks > 0)
        timeDifference = float((DateTime{serverTicks} - Time::UtcNow()).TotalSeconds());
}

DateTime SyncedTimeHelper::GetSyncedUtcTime() {
    constexpr float thresholdSeconds = 60;
    // A clock 45 seconds off is left alone; one 90 seconds off is corrected in full.
    const bool corrects = std::abs(timeDifference) > thresholdSeconds && Shared::sharedData().Settings.UseSyncedTime;
    return Time::UtcNow().AddSeconds(corrects ? timeDifference : 0);
}

#include "net/transport/PingData.h"

#include "engine/time/Time.h"
#include "net/transport/MainThreadDispatcher.h"
#include "net/transport/NetUtils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double largestDeviation = 0.1f;
constexpr double inaccuracy = 0.02;
constexpr int mostStepsOff = 5;
constexpr float resyncInterval = 3;

} // namespace

double PingData::Anchor::ServerTimeNow() const {
    return serverTime + (NetUtils::TimestampSeconds() - created);
}

// The quickest answer has had the least room for uneven ways there and back, so it tells the clock best.
void PingData::Set(double latency, double serverTime) {
    std::unique_lock lock(mutex);
    history.push_back(latency);
    // An answer that was held up on its way may be wrong by as much as it is late.
    const double possibleError = latency - anchor.latency + inaccuracy;
    const double deviation = std::abs(anchor.ServerTimeNow() - serverTime);
    const bool hasDrifted = deviation > std::max(largestDeviation, possibleError);
    if (anchor.latency < 0 || hasDrifted || (latency >= 0 && latency < anchor.latency))
        anchor = {latency, serverTime, NetUtils::TimestampSeconds()};
    lock.unlock();
    if (hasDrifted)
        MainThreadDispatcher::Log("update ping because of high server time difference");
}

bool PingData::HasSamples() const {
    const std::lock_guard lock(mutex);
    return !history.empty();
}

void PingData::AdvanceFixedStep() {
    // After a frame that hung, its steps all run at one moment. Counted on top of that, they would leave this clock
    // ahead for good, by too little to be corrected, and the kart metres off on other devices.
    if (Time::Frame() == resyncFrame)
        return;
    const double step = Time::FixedStep();
    const double target = std::nearbyint(RealServerTime() / step) * step;
    if (!mayResynchronise || std::abs(RealServerTimeFixedTime() - target) <= mostStepsOff * step) {
        ++fixedFrameCount;
        return;
    }
    fixedTime = target;
    fixedFrameCount = 0;
    resyncFrame = Time::Frame();
    mayResynchronise = false;
    Log::Info("updated RealServerTimeFixedTime as was deviating too much");
}

void PingData::AdvanceLateFrame() {
    resyncTimer += Time::Delta();
    if (resyncTimer > resyncInterval) {
        resyncTimer = 0;
        mayResynchronise = true;
    }
}

std::vector<double> PingData::LatencyHistory() const {
    const std::lock_guard lock(mutex);
    return history;
}

double PingData::Latency() const {
    const std::lock_guard lock(mutex);
    return anchor.latency;
}

double PingData::RealLatency() const {
    const std::lock_guard lock(mutex);
    return history.empty() ? -1 : history.back();
}

double PingData::RealServerTime() const {
    const std::lock_guard lock(mutex);
    return anchor.ServerTimeNow();
}

double PingData::RealServerTimeFixedTime() const {
    return fixedTime + static_cast<double>(Time::FixedStep()) * fixedFrameCount;
}

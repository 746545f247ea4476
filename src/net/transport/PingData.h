#pragma once

#include <mutex>
#include <vector>

/// What the pings of one connection have told about its latency and the server's clock, all in seconds. The thread that
/// receives an answer sets it at once, since the moment of arrival counts; the main thread reads it.
class PingData {
public:
    /// `latency` is half of the round trip, `serverTime` the server's clock as it is now.
    void Set(double latency, double serverTime);
    bool HasSamples() const;

    void AdvanceFixedStep();
    void AdvanceLateFrame();

    /// Every sample, in the order of arrival.
    std::vector<double> LatencyHistory() const;
    /// Of the sample that the server's clock is taken from.
    double Latency() const;
    /// Of the latest sample.
    double RealLatency() const;
    double RealServerTime() const;
    /// The server's clock in whole fixed steps. It goes on evenly, and jumps only when it is far off.
    double RealServerTimeFixedTime() const;

private:
    struct Anchor {
        double latency = -1;
        double serverTime = 0;
        double created = 0;

        double ServerTimeNow() const;
    };

    mutable std::mutex mutex;
    std::vector<double> history;
    Anchor anchor;

    // These belong to the main thread.
    double fixedTime = 0;
    int fixedFrameCount = 0;
    int resyncFrame = -1;
    bool mayResynchronise = true;
    float resyncTimer = 0;
};

#include "engine/time/Time.h"

#include "engine/math/Scalars.h"
#include "engine/time/Clock.h"

#include <atomic>
#include <chrono>
#include <ctime>

namespace {

constexpr int mostStepsInFrame = 5;
// Sums of frame times fall short of a step's time by rounding; that must not put the step off by a frame.
constexpr double stepTolerance = 1e-7;

struct Clocks {
    double fixedStep = 0.02;
    double now = 0, delta = 0;
    double realNow = 0, realDelta = 0;
    std::int64_t steps = 0;
    int frame = 0;
    bool inFixedStep = false;
} clocks;

// Zero while the calendar is the system's. Workers read it, too.
std::atomic<std::int64_t> setUtcTicks = 0;

} // namespace

void Clock::Reset(double fixedStep) {
    clocks = {.fixedStep = fixedStep};
    setUtcTicks = 0;
    Time::scale = 1;
}

void Clock::BeginFrame(double realSeconds) {
    ++clocks.frame;
    clocks.realDelta = realSeconds;
    clocks.realNow += realSeconds;
    clocks.delta = Clamp(realSeconds * Time::scale, 0.0, mostStepsInFrame * clocks.fixedStep);
    clocks.now += clocks.delta;
    if (setUtcTicks != 0)
        setUtcTicks += TimeSpan::FromSeconds(realSeconds).ticks;
}

bool Clock::NextFixedStep() {
    clocks.inFixedStep = Time::LastStep() + clocks.fixedStep <= clocks.now + stepTolerance;
    if (clocks.inFixedStep)
        ++clocks.steps;
    return clocks.inFixedStep;
}

double Time::Now() {
    return clocks.inFixedStep ? LastStep() : clocks.now;
}

float Time::Delta() {
    return static_cast<float>(clocks.inFixedStep ? clocks.fixedStep : clocks.delta);
}

double Time::RealNow() {
    return clocks.realNow;
}

float Time::RealDelta() {
    return static_cast<float>(clocks.realDelta);
}

float Time::FixedStep() {
    return static_cast<float>(clocks.fixedStep);
}

double Time::LastStep() {
    return static_cast<double>(clocks.steps) * clocks.fixedStep;
}

float Time::StepFraction() {
    return Clamp01(static_cast<float>((Now() - LastStep()) / clocks.fixedStep));
}

int Time::Frame() {
    return clocks.frame;
}

DateTime Time::UtcNow() {
    if (const std::int64_t ticks = setUtcTicks)
        return {ticks};
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, TimeSpan::ticksPerSecond>>;
    const Ticks sinceEpoch = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch());
    return {DateTime::unixEpochTicks + sinceEpoch.count()};
}

void Time::SetUtcNow(DateTime now) {
    setUtcTicks = now.ticks;
}

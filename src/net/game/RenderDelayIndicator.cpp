/*
 * Keeps an offset that follows how far the newest state lags behind the drawn moment, and turns
 * its movement into a colour. It drops to a worse lag at once, then waits out two timers before
 * creeping back.
 */
#include "net/game/RenderDelayIndicator.h"

#include "engine/math/Scalars.h"
#include "engine/time/Time.h"

namespace {

constexpr float warmUpTime = 1;
constexpr float fixedOffset = -0.05f;
constexpr float fixedOffsetExtrapolate = 0.15f;
constexpr float minOffset = -3;
constexpr float maxOffset = 0;
constexpr float renderOffsetUpdateTime = 0.05f;
constexpr float renderOffsetRestoreDelay = 2;
constexpr float offsetRestoreSpeed = 0.1f;

} // namespace

Color RenderDelayIndicator::Update(double newestState, double renderTime, bool isPredicting) {
    const float deltaTime = Time::Delta();
    runningTime += deltaTime;
    if (runningTime < warmUpTime)
        return Color::white;

    // Newest 100.00 drawn at 100.10 gives -0.15 without prediction. With it the result is 0.05,
    // which the limits turn into 0.
    const double lead = newestState + (isPredicting ? fixedOffsetExtrapolate : fixedOffset) - renderTime;
    const auto target = static_cast<float>(std::clamp<double>(lead, minOffset, maxOffset));
    // Each further drop starts both timers again, so red and white last longer while the lag
    // grows.
    if (offset > target) {
        increaseTimer = renderOffsetUpdateTime;
        restoreTimer = renderOffsetRestoreDelay;
    }
    if (increaseTimer > 0) {
        increaseTimer -= deltaTime;
        offset = target;
        return Color::red;
    }
    restoreTimer -= deltaTime;
    if (restoreTimer > 0)
        return Color::white;
    // Recovers slowly, by about a tenth of the remaining gap per second.
    offset = Lerp(offset, target, offsetRestoreSpeed * deltaTime);
    return Color::blue;
}

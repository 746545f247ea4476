/*
 * Counts down to a target in UTC, writes the rest into the text and raises an event once the
 * target has passed.
 */
#include "ui/decoration/CountdownTimer.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"

void CountdownTimer::Describe(Description<CountdownTimer>& d) {
    d.Field("Milliseconds", &CountdownTimer::Milliseconds);
    d.Field("OnTimeUp", &CountdownTimer::OnTimeUp);
}

void CountdownTimer::SetTargetTime(DateTime time) {
    target = time;
    hasToldTimeUp = false;
    secondsToRefresh = 0;
    ShowTimeLeft();
}

void CountdownTimer::OnFrame() {
    secondsToRefresh -= Time::Delta();
    // Until a target is set nothing is written, and ShowTimeLeft relies on that.
    if (!target || (!Milliseconds && secondsToRefresh > 0))
        return;
    secondsToRefresh = 1;
    // The flag is exchanged only after the target has passed, so it can't be used up early.
    if (*target < Time::UtcNow() && !std::exchange(hasToldTimeUp, true))
        OnTimeUp.Raise();
    ShowTimeLeft();
}

void CountdownTimer::ShowTimeLeft() {
    const double seconds = std::max((*target - Time::UtcNow()).TotalSeconds(), 0.0);
    Get<Text>()->SetText(NetUtils::HumanTime(float(seconds), Milliseconds, true));
}

#include "race/tutorials/TimeScaleManager.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "race/tutorials/SlowMotionArea.h"

void TimeScaleManager::Describe(Description<TimeScaleManager>& d) {
    d.Field("defaultChangeRate", &TimeScaleManager::defaultChangeRate);
}

bool TimeScaleManager::IsDefaultScale() {
    return Time::scale == 1;
}

void TimeScaleManager::OnAwake() {
    defaultScale = Time::scale;
    Scenes::loaded.Add(this, &TimeScaleManager::OnSceneLoaded);
}

void TimeScaleManager::SetTargetScale(float scale, float rate) {
    if (isHeld)
        return;
    targetScale = scale;
    changeRate = rate > 0 ? rate : defaultChangeRate;
    if (!easing.Running())
        easing = Start(Ease());
}

void TimeScaleManager::HoldScale(float scale) {
    easing.Stop();
    isHeld = true;
    Time::scale = scale;
}

void TimeScaleManager::Release() {
    isHeld = false;
    Time::scale = defaultScale;
}

Routine TimeScaleManager::Ease() {
    constexpr float closeEnough = 0.01f;
    while (true) {
        Time::scale = MoveTowards(Time::scale, targetScale, changeRate * Time::Delta());
        if (std::abs(Time::scale - targetScale) < closeEnough)
            break;
        co_await NextFrame();
    }
    Time::scale = targetScale;
}

// A race may be left in the middle of a tutorial, which would leave the menus frozen.
void TimeScaleManager::OnSceneLoaded(const Scene&) {
    easing.Stop();
    isHeld = false;
    Time::scale = 1;
    SlowMotionArea::PlayerInArea = false;
}

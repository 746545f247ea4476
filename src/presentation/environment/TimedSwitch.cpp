/*
 * Counts a timer through a cycle that starts with the on time and ends with the off time, and
 * raises events as it passes the marks. `Reset` closes a cycle and opens the next; the three flags
 * remember which marks the current one has passed.
 */
#include "presentation/environment/TimedSwitch.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"

#include <cmath>

void TimedSwitch::Describe(Description<TimedSwitch>& d) {
    d.Field("OnStateChanged", &TimedSwitch::OnStateChanged);
    d.Field("OnIndication", &TimedSwitch::OnIndication);
    d.Field("onLength", &TimedSwitch::onLength);
    d.Field("offLength", &TimedSwitch::offLength);
    d.Field("indicateBeforeChangeTime", &TimedSwitch::indicateBeforeChangeTime);
}

void TimedSwitch::OnStart() {
    if (onLength > 0)
        timer = static_cast<float>(std::fmod(GameHelper::Instance()->ServerTimeTcp(), onLength));
    RaceController::OnCountdownStart.Add(this, &TimedSwitch::OnCountdownStart);
}

// With the default lengths of 5 and 5 and a warning of 2 seconds, it warns at 3, goes off at 5,
// warns again at 8 and comes on at 10. A long frame that passes several marks raises their events
// in this same order.
void TimedSwitch::OnFrame() {
    const float cycle = onLength + offLength;
    timer += Time::Delta();
    if (Reaches(onLength - indicateBeforeChangeTime, indicatedMiddle))
        OnIndication.Raise(true);
    // The warning is taken back before the change is told, so listeners do not see a new state
    // with the old warning still on.
    if (Reaches(onLength, invokedMiddle)) {
        OnIndication.Raise(false);
        OnStateChanged.Raise(false);
    }
    if (Reaches(cycle - indicateBeforeChangeTime, indicatedEnd))
        OnIndication.Raise(true);
    if (timer >= cycle)
        Reset();
}

void TimedSwitch::OnCountdownStart() {
    if (GameManager::gameType != GameType::MULTIPLAYER)
        Reset();
}

void TimedSwitch::Reset() {
    OnIndication.Raise(false);
    OnStateChanged.Raise(true);
    // All three flags have to fall together with the timer, or a mark would stay silent in the
    // next cycle.
    indicatedMiddle = invokedMiddle = indicatedEnd = false;
    timer = 0;
}

// The flag is set just when the time has come, because `&&` skips the exchange before that.
// Swapping the two sides would use up the mark in the first frame.
bool TimedSwitch::Reaches(float seconds, bool& reached) const {
    return timer >= seconds && !std::exchange(reached, true);
}

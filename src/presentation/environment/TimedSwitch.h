#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

/// Is on for a while and off for a while, and warns before each change. The scene says what that does. Online the
/// server's clock sets its phase; offline it begins anew with the countdown.
class TimedSwitch : public Component {
public:
    static void Describe(Description<TimedSwitch>& d);

    void OnStart() override;
    void OnFrame() override;

    /// True: it is on now.
    Event<bool> OnStateChanged;
    /// True: a change is near.
    Event<bool> OnIndication;
    float onLength = 5, offLength = 5;
    float indicateBeforeChangeTime = 2;

private:
    void OnCountdownStart();
    void Reset();
    /// True once in a cycle: when the timer has first come so far.
    bool Reaches(float seconds, bool& reached) const;

    float timer = 0;
    bool indicatedMiddle = false, invokedMiddle = false, indicatedEnd = false;
};

#pragma once

#include "core/SingletonBehaviour.h"

/// Eases the game's speed towards what tutorials ask for, and sees to it that no scene is left slowed by the last.
class TimeScaleManager : public SingletonBehaviour<TimeScaleManager> {
public:
    static void Describe(Description<TimeScaleManager>& d);
    static bool IsDefaultScale();

    void OnAwake() override;

    /// `rate` counts in game time, so the easing slows with the game. At 0 or less it is `defaultChangeRate`.
    void SetTargetScale(float scale, float rate = 0);
    void ResetScale(float rate = 0) { SetTargetScale(defaultScale, rate); }

    /// Sets the scale now, and lets nobody ease it until `Release`: a panel's standstill must not creep away.
    void HoldScale(float scale);
    /// The game goes on at its usual speed.
    void Release();
    bool IsHeld() const { return isHeld; }

    float defaultChangeRate = 3;

private:
    Routine Ease();
    void OnSceneLoaded(const Scene& scene);

    float defaultScale = 1;
    float targetScale = 1;
    float changeRate = 3;
    RoutineHandle easing;
    bool isHeld = false;
};

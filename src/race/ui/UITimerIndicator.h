#pragma once

#include "engine/scene/Component.h"

class Image;

/// Fills the image on its object over and over, slowly at first and then ever faster.
class UITimerIndicator : public Component {
public:
    void OnLateFrame() override;
    void Set(float time);

private:
    float timer = 0;
    float targetTime = 2.5f;
};

/// A dial whose needle sweeps over and over past a window, in which the player should act.
class UIRangeIndicator : public Component {
public:
    static void Describe(Description<UIRangeIndicator>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;
    void OnDrawDebug() override;

    /// One sweep takes `time` seconds; the window's ends run from 0 to 1 along it.
    void Set(float time, float start, float end);

    /// `fill` is filled to the window's end, and `blanker` covers it up to the window's start.
    Ref<Image> blanker, fill;
    Ref<SceneObject> pointer;
    float pointerMinAngle = 0;
    float pointerMaxAngle = 360;
    /// The fills at which the dial begins and ends.
    float fillMinPos = 0.15f;
    float fillMaxPos = 0.75f;

private:
    void TurnPointer(float degrees);

    float timer = 0;
    float targetTime = 2.5f;
};

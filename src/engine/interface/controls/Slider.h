#pragma once

#include "engine/base/Event.h"
#include "engine/interface/controls/Control.h"

/// Picks a number from left to right. In content: {"min", "max", "value", "wholeNumbers", "fill", "handle", "changed"}.
/// It moves the anchors of `fill` and `handle` inside their parents.
class Slider : public Control {
public:
    Event<float> changed;
    /// The player has moved one by a twentieth of its way, or by a whole number if those lie further apart.
    static inline Event<> clicked;

    static void Describe(Description<Slider>& d);

    float Value() const { return value; }
    void SetValue(float wanted);
    void SetQuietly(float wanted);
    float Min() const { return min; }
    float Max() const { return max; }
    /// Clamps the value quietly.
    void SetRange(float least, float most);

    void OnEnable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;

private:
    int Notch() const;

    float min = 0;
    float max = 1;
    float value = 0;
    bool wholeNumbers = false;
    Ref<RectTransform> fill;
    Ref<RectTransform> handle;
};

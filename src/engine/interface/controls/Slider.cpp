/*
 * Turns a pointer position or a wanted number into a value between two limits and shows it by
 * moving anchors. Setting, dragging, enabling and a new range all go through SetQuietly, which
 * clamps, stores and draws the value. SetValue adds the `changed` event to that, and dragging adds
 * `clicked`.
 */
#include "engine/interface/controls/Slider.h"

#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Ui.h"

void Slider::Describe(Description<Slider>& d) {
    d.Base<Control>();
    d.Field("min", &Slider::min);
    d.Field("max", &Slider::max);
    d.Field("value", &Slider::value);
    d.Field("wholeNumbers", &Slider::wholeNumbers);
    d.Field("fill", &Slider::fill);
    d.Field("handle", &Slider::handle);
    d.Field("changed", &Slider::changed);
    d.Method("SetValue", &Slider::SetValue);
}

void Slider::SetValue(float wanted) {
    const float before = value;
    SetQuietly(wanted);
    // The clamped result is compared, so asking for 5 at a maximum of 1 raises nothing if the
    // value is 1 already.
    if (value != before)
        changed.Raise(value);
}

void Slider::SetQuietly(float wanted) {
    value = Clamp(wholeNumbers ? Round(wanted) : wanted, min, max);
    const float share = InverseLerp(min, max, value);
    if (fill)
        fill->SetAnchorMax({share, fill->AnchorMax().y});
    if (handle)
        handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

void Slider::SetRange(float least, float most) {
    min = least;
    max = most;
    SetQuietly(value);
}

void Slider::OnEnable() {
    Control::OnEnable();
    SetQuietly(value);
}

void Slider::OnPointerDown(const Pointer& pointer) {
    Control::OnPointerDown(pointer);
    OnPointerDrag(pointer);
}

int Slider::Notch() const {
    constexpr float notches = 20;
    // On a range from 0 to 1, 0.52 gives 10.4 and notch 10, while 0.53 gives 10.6 and notch 11; a
    // drag within one notch stays silent.
    return RoundToInt(InverseLerp(min, max, value) * notches);
}

void Slider::OnPointerDrag(const Pointer& pointer) {
    const RectTransform& way = handle && handle->ParentRect() ? *handle->ParentRect() : GetRect();
    const std::optional<Vec2> point = Ui::ScreenToLocal(way, pointer.position);
    if (!point || !IsInteractable())
        return;
    const int before = Notch();
    SetValue(Lerp(min, max, InverseLerp(way.Local().x, way.Local().Max().x, point->x)));
    if (Notch() != before)
        clicked.Raise();
}

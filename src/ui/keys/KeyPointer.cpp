#include "ui/keys/KeyPointer.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/time/Time.h"
#include "race/core/RaceController.h"
#include "ui/keys/KeyShortcut.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

/// How far a stick must be pushed to count as an arrow key.
constexpr float leastPush = 0.6f;
constexpr float firstRepeat = 0.45f, nextRepeat = 0.13f;
/// What lies aside counts as so many times further away.
constexpr float asideWeight = 3, offCentreWeight = 1;
/// Where most screens have it, as a share of the screen.
constexpr Vec2 mainButton{0.8f, 0.15f};
/// Canvas units between a control and its frame.
constexpr float margin = 7;
constexpr float sliderSteps = 10;
/// The share of a list's view that it goes on at once.
constexpr float scrolledShare = 0.5f;

Vec2 PixelSize(const RectTransform& rect) {
    const Vec3 scale = rect.WorldScale();
    return Scale(rect.Size(), {std::abs(scale.x), std::abs(scale.y)});
}

/// False if the list ends there.
bool Scroll(ScrollView& list, Vec2 way) {
    const Vec2 before = list.Position();
    const Vec2 view = (list.viewport ? list.viewport.Get() : &list.GetRect())->Size();
    const Vec2 spare = Max(list.content->Size() - view, Vec2::one);
    list.SetPosition(before + Vec2{way.x * view.x / spare.x, way.y * view.y / spare.y} * scrolledShare);
    return Distance(list.Position(), before) > 0.001f;
}

bool IsAskedForByPopup(const TextInput& field) {
    const Ref<PopupController>& popup = PopupManager::Instance()->CurrentOpenPopup();
    return popup && popup->input == &field;
}

/// A list that is filled anew with less loses its last tiles. Gives the one that is last now: all have the name of
/// their template. Empty if `lost` is no such tile.
Ref<Control> LastBefore(const Control& lost) {
    Ref<Control> last;
    if (!lost.object->ActiveSelf())
        for (const Ref<SceneObject>& tile : lost.object->Parent()->Children())
            if (const Ref<Control> control = tile->Get<Control>();
                control && tile->name == lost.object->name && KeyPointer::CanPress(*control))
                last = control;
    return last;
}

/// Of a list without controls, such as one that only tells something.
void ScrollText(Vec2 way) {
    for (const Ref<ScrollView>& list : Scenes::FindAll<ScrollView>())
        if (list->IsActiveAndEnabled() && list->content && Scroll(*list, way))
            return;
}

} // namespace

void KeyPointer::Describe(Description<KeyPointer>& d) {
    d.Field("frame", &KeyPointer::frame, Mark::Required);
}

Ref<Control> KeyPointer::NextTo(const Ref<Control>& from, Vec2 way, Vec2 place) {
    std::vector<std::pair<float, Ref<Control>>> byDistance;
    const Vec2 begin = from ? Ui::ScreenCentre(from->GetRect()) : place;
    for (const Ref<Control>& control : Scenes::FindAll<Control>()) {
        const Vec2 off = Ui::ScreenCentre(control->GetRect()) - begin;
        const float ahead = Dot(off, way);
        const int across = way.x != 0 ? 1 : 0;
        // A tall card beside two rows lies ahead of both.
        const float past = std::max(std::abs(off[across]) - PixelSize(control->GetRect())[across] / 2, 0.0f);
        const float aside = past * asideWeight + std::abs(off[across]) * offCentreWeight;
        if (!from)
            byDistance.emplace_back(Length(off), control);
        else if (control != from && ahead > 1)
            byDistance.emplace_back(ahead + aside, control);
    }
    std::ranges::sort(byDistance, {}, &std::pair<float, Ref<Control>>::first);
    for (const auto& [distance, control] : byDistance)
        if (CanPress(*control))
            return control;
    return {};
}

void KeyPointer::Offer(const Ref<Control>& control) {
    if (!Instance())
        return;
    Instance()->offered = control;
    if (control)
        Instance()->chosen = nullptr;
}

// Before the shortcuts, which would press the main button.
void KeyPointer::OnFrame() {
    const Ref<TextInput> field = Ui::Focused().As<TextInput>();
    // It cancels what is being typed, and only then closes anything but a popup that just asks for a text.
    if (field && field->IsBeingEdited() && Input::KeyPressed(Key::Escape) && !IsAskedForByPopup(*field))
        KeyShortcut::TakeKeys();
    const bool mayChoose = Input::LastUsed() != InputKind::Pointer && !RaceController::IsDriving();
    const Ref<Control> lost = chosen && !CanPress(*chosen) ? chosen : nullptr;
    if (!mayChoose || lost)
        chosen = nullptr;
    if (isPressing && !Input::KeyHeld(Key::Enter))
        Press(false);
    else if (chosen && Input::KeyPressed(Key::Enter) && !field)
        Press(true);
    // Last, so that nobody presses it before it could be seen.
    if (mayChoose && !chosen && offered && CanPress(*offered))
        chosen = offered;
    else if (mayChoose && lost)
        chosen = LastBefore(*lost);
}

// After the shortcuts, of which some have arrow keys.
void KeyPointer::OnLateFrame() {
    const Vec2 way = WantedWay();
    isSteering = way != Vec2::zero && (isSteering || RaceController::IsDriving());
    repeatIn -= Time::RealDelta();
    const bool isNew = std::exchange(lastWay, way) != way;
    if (way != Vec2::zero && (isNew || repeatIn <= 0)) {
        repeatIn = isNew ? firstRepeat : nextRepeat;
        if (!KeyShortcut::HasTakenKey() && !isSteering && !Ui::Focused().As<TextInput>())
            Walk(way);
    }
    ShowFrame();
}

bool KeyPointer::CanPress(const Control& control) {
    if (!control.IsActiveAndEnabled() || !control.IsInteractable())
        return false;
    const Vec2 centre = Ui::ScreenCentre(control.GetRect());
    // Beyond the screen's edge no popup covers anything.
    if (!Rect::Between({}, Screen::Size()).Contains(centre))
        return false;
    const Ref<Graphic> hit = Ui::GraphicAt(centre);
    return hit && hit->InParents<Control>() == &control;
}

Vec2 KeyPointer::WantedWay() {
    const auto held = [](Key key) { return Input::KeyHeld(key) ? 1.0f : 0.0f; };
    const Vec2 keys{held(Key::Right) - held(Key::Left), held(Key::Up) - held(Key::Down)};
    const Vec2 way = keys != Vec2::zero ? keys : Input::Stick();
    if (std::max(std::abs(way.x), std::abs(way.y)) < leastPush)
        return {};
    return std::abs(way.x) > std::abs(way.y) ? Vec2{Sign(way.x), 0} : Vec2{0, Sign(way.y)};
}

void KeyPointer::Press(bool down) {
    isPressing = down;
    if (!down)
        return Input::EndTouch(Input::touchOfKeys);
    KeyShortcut::TakeKeys();
    Input::BeginTouch(Input::touchOfKeys, Ui::ScreenCentre(chosen->GetRect()));
}

void KeyPointer::Walk(Vec2 way) {
    if (const Ref<Slider> slider = chosen.As<Slider>(); slider && way.x != 0) {
        slider->SetValue(slider->Value() + way.x * (slider->Max() - slider->Min()) / sliderSteps);
        return;
    }
    const Ref<ScrollView> list = chosen ? chosen->InParents<ScrollView>() : nullptr;
    const auto isInList = [&](const Ref<Control>& control) {
        return control && control->object->IsWithin(*list->object);
    };
    const auto look = [&] {
        if (chosen)
            lastPlace = Ui::ScreenCentre(chosen->GetRect());
        return NextTo(chosen, way, lastPlace.value_or(Scale(Screen::Size(), mainButton)));
    };
    Ref<Control> next = look();
    // A list is walked to its end before the way leads out of it.
    while (list && !isInList(next) && Scroll(*list, way))
        next = look();
    if (next)
        chosen = next;
    else
        ScrollText(way);
}

void KeyPointer::ShowFrame() const {
    frame->object->SetActive(static_cast<bool>(chosen));
    if (!chosen)
        return;
    const float unitsPerPixel = Canvas::UnitsPerPixel();
    frame->SetAnchoredPosition(Ui::ScreenCentre(chosen->GetRect()) * unitsPerPixel);
    const Vec2 size = PixelSize(chosen->GetRect()) * unitsPerPixel + Vec2::one * (2 * margin);
    frame->SetSize(Axis::Horizontal, size.x);
    frame->SetSize(Axis::Vertical, size.y);
}

/*
 * Moves the content inside its view by drag, fling, wheel or direct call. A drag places the
 * content at once, while OnLateFrame measures the finger's speed, or coasts when no finger holds
 * on, and then updates the thumb and tells listeners. GetTravel gives the bounds for all of these,
 * and Position expresses the content's place as a share of them. Apart from OnLateFrame and the
 * start of a drag, the code expects `content` to be set.
 */
#include "engine/interface/controls/ScrollView.h"

#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Ui.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace {

/// The share of a fling's speed that is left after a second.
constexpr float speedKept = 0.135f;
/// In units a second; slower content stands still.
constexpr float leastSpeed = 2;
/// How fast content that is past its end returns, and its fling dies there, in shares a second.
constexpr float springRate = 14;
constexpr float brakeRate = 35;
/// The share of a drag past the end that the content follows.
constexpr float giveAtEnd = 0.35f;
/// How fast the fling's speed follows the finger's, in shares a second.
constexpr float speedFollowRate = 20;
constexpr float unitsPerNotch = 60;
constexpr float leastThumbShare = 0.1f;

} // namespace

void ScrollView::Describe(Description<ScrollView>& d) {
    d.Field("content", &ScrollView::content);
    d.Field("viewport", &ScrollView::viewport);
    d.Field("horizontal", &ScrollView::horizontal);
    d.Field("vertical", &ScrollView::vertical);
    d.Field("thumb", &ScrollView::thumb);
    d.Field("scrolled", &ScrollView::scrolled);
}

// With y running from 0 down to -200, a place of -50 gives 1 - 0.75 = 0.25. The y share is taken
// from the top end and turned round, so that an empty range gives 1, the top, and not 0.
Vec2 ScrollView::Position() const {
    const Travel travel = GetTravel();
    const Vec2 place = content->AnchoredPosition();
    // Content that fits is at its beginning.
    return {InverseLerp(travel.atZero.x, travel.atOne.x, place.x),
            1 - InverseLerp(travel.atOne.y, travel.atZero.y, place.y)};
}

void ScrollView::SetPosition(Vec2 position) {
    Jump(position);
    TellIfMoved();
}

void ScrollView::SetQuietly(Vec2 position) {
    Jump(position);
    // Read back, not copied from the argument: an axis that is switched off stays where it was,
    // and the next frame would report the difference.
    toldPosition = Position();
}

void ScrollView::TurnWheel(float notches) {
    const float way = notches * unitsPerNotch;
    StopMoving();
    // One notch lowers vertical content by 60 units, towards its top. Nearest stops it at the
    // ends, so the wheel never stretches past them.
    MoveContent(GetTravel().Nearest(content->AnchoredPosition() + (vertical ? Vec2{0, -way} : Vec2{way, 0})));
}

void ScrollView::OnLateFrame() {
    if (!content)
        return;
    const float seconds = Time::RealDelta();
    if (!grabbingPointer) {
        Coast(seconds);
    } else if (seconds > 0) {
        // The speed comes from how far the content really moved. At 60 frames a second it closes a
        // third of the gap to the finger's speed each frame. A frame of no length is skipped, as
        // it would divide by zero.
        const Vec2 step = content->AnchoredPosition() - std::exchange(lastPlace, content->AnchoredPosition());
        velocity = Lerp(velocity, step / seconds, speedFollowRate * seconds);
    }
    if (thumb)
        ShowThumb();
    TellIfMoved();
}

void ScrollView::OnDisable() {
    grabbingPointer.reset();
    StopMoving();
}

void ScrollView::OnPointerDown(const Pointer&) {
    StopMoving();
}

void ScrollView::OnPointerBeginDrag(const Pointer& pointer) {
    // Taking off the movement gives the point before this step, so the content also follows the
    // step that began the drag.
    const std::optional<Vec2> point = Ui::ScreenToLocal(View(), pointer.position - pointer.movement);
    if (point && content) {
        grabbingPointer = pointer.id;
        grabbedPoint = *point;
        // Setting lastPlace here keeps earlier movement out of the first speed measured.
        grabbedPlace = lastPlace = content->AnchoredPosition();
        StopMoving();
    }
}

void ScrollView::OnPointerDrag(const Pointer& pointer) {
    const std::optional<Vec2> point = Ui::ScreenToLocal(View(), pointer.position);
    if (grabbingPointer != pointer.id || !point)
        return;
    const Vec2 wanted = grabbedPlace + *point - grabbedPoint;
    // Inside the bounds both places are the same. Past an end only a share is kept: 40 units too
    // far show as 14. Starting from the grabbed place each time keeps this from adding up.
    MoveContent(Lerp(GetTravel().Nearest(wanted), wanted, giveAtEnd));
}

void ScrollView::OnPointerEndDrag(const Pointer& pointer) {
    // The velocity is left alone, and Coast carries it on as the fling.
    if (grabbingPointer == pointer.id)
        grabbingPointer.reset();
}

// At zero the lower left corners of content and view meet; at one the upper right corners do. In a
// view 100 high, content of 300 has atOne 200 below atZero. Content of 60 with its pivot at the
// top rests 40 up, and both ends are equal. Nearest relies on atOne not exceeding atZero.
ScrollView::Travel ScrollView::GetTravel() const {
    const Rect view = View().Local();
    const Vec2 scale = content->LocalScale().XY();
    const Vec2 size = Scale(content->Size(), scale);
    const Vec2 lowerLeft = content->AnchorPoint() + Scale(content->Local().Min(), scale);
    // Content that is smaller than the view rests where its pivot says.
    const Vec2 spare = Max(view.Size() - size, Vec2::zero);
    const Vec2 atZero = view.Min() - lowerLeft + Scale(spare, content->Pivot());
    return {atZero, atZero - Max(size - view.Size(), Vec2::zero)};
}

void ScrollView::Jump(Vec2 position) {
    // The travel depends on the content's size, which may still await a layout.
    Ui::LayoutNow();
    StopMoving();
    const Travel travel = GetTravel();
    MoveContent({Lerp(travel.atZero.x, travel.atOne.x, position.x), Lerp(travel.atZero.y, travel.atOne.y, position.y)});
}

void ScrollView::MoveContent(Vec2 place) {
    const Vec2 now = content->AnchoredPosition();
    content->SetAnchoredPosition({horizontal ? place.x : now.x, vertical ? place.y : now.y});
}

void ScrollView::Coast(float seconds) {
    constexpr float closeEnough = 0.05f;
    Vec2 place = content->AnchoredPosition() + velocity * seconds;
    const Vec2 allowed = GetTravel().Nearest(place);
    for (int i = 0; i < 2; ++i) {
        const float past = place[i] - allowed[i];
        // The exponents make the decay independent of the frame rate: half a second leaves about
        // 0.37 of the speed, in one frame or in thirty.
        velocity[i] *= past == 0 ? std::pow(speedKept, seconds) : std::exp(-brakeRate * seconds);
        if (std::abs(velocity[i]) < leastSpeed)
            velocity[i] = 0;
        // Ten units past the end become about five after a twentieth of a second. The last 0.05
        // are dropped, or the content would only creep towards its bound.
        place[i] = allowed[i] + (std::abs(past) < closeEnough ? 0 : past * std::exp(-springRate * seconds));
    }
    MoveContent(place);
}

void ScrollView::ShowThumb() {
    const float seen = View().Size().y / content->Size().y;
    thumb->object->SetActive(seen < 1);
    if (!thumb->object->ActiveSelf())
        return;
    // A quarter seen gives a thumb of 0.25 that runs from 0 to 0.75. With a twentieth seen it is
    // held at 0.1, and its way is 0.9.
    const float share = std::max(seen, leastThumbShare);
    const float bottom = Position().y * (1 - share);
    thumb->SetAnchors({thumb->AnchorMin().x, bottom}, {thumb->AnchorMax().x, bottom + share});
}

void ScrollView::TellIfMoved() {
    const Vec2 position = Position();
    if (position != toldPosition) {
        // Stored before raising, so a listener that sets the position again doesn't report this
        // change twice.
        toldPosition = position;
        scrolled.Raise(position);
    }
}

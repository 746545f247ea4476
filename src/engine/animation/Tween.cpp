/*
 * Keeps the running timelines in one list, where callers reach them by number. A motion starts at
 * once as a timeline of its own; a `Sequence` that is given its id takes the steps over and ends
 * that timeline. `Advance` moves the running ones and then drops those that have ended, while
 * cancelling only sets a flag.
 */
#include "engine/animation/Tween.h"

#include "engine/animation/Timeline.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

#include <algorithm>

namespace Tween {

namespace {

/// Ended ones are only taken out at the end of `Advance`, so calls may start and cancel while the list is walked.
std::vector<std::unique_ptr<Timeline>> timelines;
// The first number given out is 1, so a default `Id` with its 0 finds nothing.
std::uint64_t lastNumber = 0;

Id Start(std::unique_ptr<Timeline> timeline) {
    timeline->number = ++lastNumber;
    timelines.push_back(std::move(timeline));
    return {lastNumber};
}

Id StartMotion(const Ref<SceneObject>& object, Timeline::Property property, Vec3 to, float seconds, Ease ease) {
    auto timeline = std::make_unique<Timeline>();
    // Without an object the timeline has no steps, yet the caller gets a valid id; it ends at the
    // next `Advance`.
    if (object)
        timeline->Add({.target = object->transform, .property = property, .to = to, .ease = ease, .seconds = seconds});
    return Start(std::move(timeline));
}

Timeline* FindRunning(Id id) {
    const auto found = std::ranges::find(timelines, id.number, &Timeline::number);
    return found != timelines.end() && !(*found)->ended ? found->get() : nullptr;
}

/// Those that `visit` starts are left out.
template<class F>
void ForEachRunning(F visit) {
    // Walked by index up to a fixed count, because `visit` may add to the list and so move its
    // storage. The list must not shrink meanwhile.
    for (std::size_t i = 0, count = timelines.size(); i < count; ++i)
        if (!timelines[i]->ended)
            visit(*timelines[i]);
}

} // namespace

Id Move(const Ref<SceneObject>& object, Vec3 world, float seconds, Ease ease) {
    return StartMotion(object, Timeline::Property::Position, world, seconds, ease);
}

Id MoveLocal(const Ref<SceneObject>& object, Vec3 local, float seconds, Ease ease) {
    return StartMotion(object, Timeline::Property::LocalPosition, local, seconds, ease);
}

Id Scale(const Ref<SceneObject>& object, Vec3 localScale, float seconds, Ease ease) {
    return StartMotion(object, Timeline::Property::Scale, localScale, seconds, ease);
}

Id Rotate(const Ref<SceneObject>& object, Vec3 euler, float seconds, Ease ease) {
    return StartMotion(object, Timeline::Property::Rotation, euler, seconds, ease);
}

Sequence::Sequence() : timeline(std::make_unique<Timeline>()) {}

// Defined here because the header only declares `Timeline`, which must be complete to be deleted.
Sequence::~Sequence() = default;

Sequence& Sequence::Call(Function<void()> call) {
    // A call takes no time, so a following `With` and a following `Then` both begin at this same
    // moment.
    lastBegin = timeline->Length();
    timeline->Add({.call = std::move(call), .begin = lastBegin});
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    lastBegin = timeline->Length();
    timeline->Lengthen(seconds);
    return *this;
}

Sequence& Sequence::Then(Id tween) {
    // After tweens of 2 and 1 seconds, added by `Then`, the second begins at 2 and the length is
    // 3. A `With` of 3 seconds would then also begin at 2 and make the length 5.
    lastBegin = timeline->Length();
    return With(tween);
}

Sequence& Sequence::With(Id tween) {
    if (Timeline* adopted = FindRunning(tween))
        timeline->Adopt(*adopted, lastBegin);
    return *this;
}

Id Sequence::Run(Repeat repeat) {
    timeline->pingPong = repeat == Repeat::PingPong;
    lastBegin = 0;
    return Start(std::exchange(timeline, std::make_unique<Timeline>()));
}

bool IsRunning(Id id) {
    return FindRunning(id) != nullptr;
}

void Cancel(Id id) {
    if (Timeline* timeline = FindRunning(id))
        timeline->ended = true;
}

void CancelAll(const Ref<SceneObject>& object) {
    // Only running timelines are visited, so the assignment can't bring an ended one back.
    if (object)
        ForEachRunning([&](Timeline& timeline) { timeline.ended = timeline.Moves(*object->transform); });
}

void CompleteAll() {
    ForEachRunning([](Timeline& timeline) { timeline.Complete(); });
}

void Advance() {
    ForEachRunning([](Timeline& timeline) { timeline.Advance(Time::Delta()); });
    std::erase_if(timelines, [](const std::unique_ptr<Timeline>& timeline) { return timeline->ended; });
}

void Reset() {
    // Destroys the timelines at once, so it must not be called from a tween's call, while the list
    // is being walked.
    timelines.clear();
}

} // namespace Tween

#include "ui/decoration/RectAnimator.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"

namespace {

Vec3 FarPosition(const RectFlight& flight) {
    const Vec2 screen = Screen::Size() * Canvas::UnitsPerPixel();
    return {flight.direction.x * screen.x, flight.direction.y * screen.y, 0};
}

Vec3 FarScale(const RectFlight& flight) {
    return {flight.scale.x, flight.scale.y, 1};
}

} // namespace

void RectFlight::Describe(Description<RectFlight>& d) {
    d.Field("direction", &RectFlight::direction);
    d.Field("scale", &RectFlight::scale);
    d.Field("moveEasing", &RectFlight::moveEasing);
    d.Field("scaleEasing", &RectFlight::scaleEasing);
    d.Field("duration", &RectFlight::duration);
    d.Field("delay", &RectFlight::delay);
}

void RectSway::Describe(Description<RectSway>& d) {
    d.Field("positionOffset", &RectSway::positionOffset);
    d.Field("targetScale", &RectSway::targetScale);
    d.Field("moveEasing", &RectSway::moveEasing);
    d.Field("scaleEasing", &RectSway::scaleEasing);
    d.Field("duration", &RectSway::duration);
    d.Field("delayAfterEntry", &RectSway::delayAfterEntry);
    d.Field("loop", &RectSway::loop);
}

void RectAnimator::Describe(Description<RectAnimator>& d) {
    d.Field("menuState", &RectAnimator::menuState);
    d.Field("entry", &RectAnimator::entry);
    d.Field("exit", &RectAnimator::exit);
    d.Field("idle", &RectAnimator::idle);
}

void RectAnimator::OnCreate() {
    if (const Ref<MenuStateItem> state = InParents<MenuStateItem>())
        menuState = state->ID;
    originalPosition = Get<RectTransform>()->AnchoredPosition();
    originalScale = transform->LocalScale();
}

void RectAnimator::OnEnable() {
    MenuStateController::OnBeforeMenuStateChanged.Add(this, &RectAnimator::OnBeforeMenuStateChanged);
    PlayEntryAnimation();
    StartIdle();
}

void RectAnimator::OnDisable() {
    MenuStateController::OnBeforeMenuStateChanged.Remove(this, &RectAnimator::OnBeforeMenuStateChanged);
    StopIdle();
}

void RectAnimator::OnBeforeMenuStateChanged(const std::string&, const std::string& closing) {
    if (menuState.empty() || closing != menuState)
        return;
    StopIdle();
    PlayExitAnimation();
}

void RectAnimator::PlayEntryAnimation() {
    ResetTransform();
    if (!entry || !object->ActiveInHierarchy())
        return;
    if (entry->scale != Vec2::one)
        transform->SetLocalScale(FarScale(*entry));
    if (entry->direction != Vec2::zero)
        transform->SetLocalPosition(FarPosition(*entry));
    Fly(*entry, RestPosition(), originalScale);
}

void RectAnimator::PlayExitAnimation() {
    if (exit && object->ActiveInHierarchy())
        Fly(*exit, FarPosition(*exit), FarScale(*exit));
    else
        ResetTransform();
}

void RectAnimator::Fly(const RectFlight& flight, Vec3 position, Vec3 scale) {
    Tween::CancelAll(object);
    if (flight.scale != Vec2::one)
        Tween::Sequence()
            .Wait(flight.delay)
            .Then(Tween::Scale(object, scale, flight.duration, flight.scaleEasing))
            .Run();
    if (flight.direction != Vec2::zero) {
        const Tween::Id move = Tween::MoveLocal(object, position, flight.duration, flight.moveEasing);
        Tween::Sequence().Wait(flight.delay).Then(move).Run();
    }
}

void RectAnimator::StartIdle() {
    StopIdle();
    if (idle && object->ActiveInHierarchy())
        idling = Start(Idle());
}

void RectAnimator::StopIdle() {
    idling.Stop();
    Tween::Cancel(idleSequence);
}

Routine RectAnimator::Idle() {
    co_await Seconds((entry ? entry->duration + entry->delay : 0) + idle->delayAfterEntry);
    const Tween::Repeat repeat = idle->loop ? Tween::Repeat::PingPong : Tween::Repeat::Once;
    idleSequence = SwayTo(RestPosition() + idle->positionOffset, idle->targetScale, repeat);
    if (idle->loop)
        co_return;
    co_await Seconds(idle->duration);
    idleSequence = SwayTo(RestPosition(), originalScale, repeat);
}

Tween::Id RectAnimator::SwayTo(Vec3 position, Vec3 scale, Tween::Repeat repeat) {
    Tween::Sequence sway;
    if (idle->targetScale != Vec3::one)
        sway.With(Tween::Scale(object, scale, idle->duration, idle->scaleEasing));
    if (idle->positionOffset != Vec3::zero)
        sway.With(Tween::MoveLocal(object, position, idle->duration, idle->moveEasing));
    return sway.Run(repeat);
}

void RectAnimator::ResetTransform() {
    Tween::CancelAll(object);
    Get<RectTransform>()->SetAnchoredPosition(originalPosition);
    transform->SetLocalScale(originalScale);
}

Vec3 RectAnimator::RestPosition() const {
    const Vec2 rest = Get<RectTransform>()->AnchorPoint() + originalPosition;
    return {rest.x, rest.y, 0};
}

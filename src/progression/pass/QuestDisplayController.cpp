#include "progression/pass/QuestDisplayController.h"

#include "engine/animation/Ease.h"
#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void QuestDisplayController::Describe(Description<QuestDisplayController>& d) {
    using Self = QuestDisplayController;
    d.Field("displayRoot", &Self::displayRoot, Mark::Required);
    d.Field("stage", &Self::stage, Mark::Required);
    d.Field("menuBG", &Self::menuBG, Mark::Required);
    d.Field("openMenuStart", &Self::openMenuStart, Mark::Required);
    d.Field("openMenuStartLook", &Self::openMenuStartLook, Mark::Required);
    d.Field("openMenuEnd", &Self::openMenuEnd, Mark::Required);
    d.Field("openMenuEndLook", &Self::openMenuEndLook, Mark::Required);
    d.Field("cameraMachineA", &Self::cameraMachineA, Mark::Required);
    d.Field("cameraMachineALook", &Self::cameraMachineALook, Mark::Required);
    d.Field("cameraMachineB", &Self::cameraMachineB, Mark::Required);
    d.Field("cameraMachineBLook", &Self::cameraMachineBLook, Mark::Required);
    d.Field("cameraMoveLerp", &Self::cameraMoveLerp);
    d.Field("cameraRotateLerp", &Self::cameraRotateLerp);
}

void QuestDisplayController::Open() {
    if (displayRoot->ActiveSelf())
        return;
    displayRoot->SetActive(true);
    current = From(*openMenuStart, *openMenuStartLook);
    target = From(*openMenuEnd, *openMenuEndLook);
    // The backdrop takes its picture before the late frame.
    PlaceStage();
    fade.Stop();
    fade = Start(FadeBackdrop(1, 0));
}

void QuestDisplayController::Close() {
    if (!displayRoot->ActiveSelf())
        return;
    visit.Stop();
    fade.Stop();
    fade = Start(FadeBackdrop(0, 1));
}

void QuestDisplayController::LookAt(const Ref<SceneObject>& point, const Ref<SceneObject>& look, float seconds) {
    visit.Stop();
    visit = Start(Visit(From(*point, *look), seconds));
}

Routine QuestDisplayController::Visit(Pose machine, float seconds) {
    target = machine;
    co_await Seconds(seconds);
    target = From(*openMenuEnd, *openMenuEndLook);
}

Routine QuestDisplayController::FadeBackdrop(float from, float to) {
    constexpr float seconds = 0.25f;
    menuBG->object->SetActive(true);
    for (float time = 0; time < 1; time = std::min(time + Time::Delta() / seconds, 1.f)) {
        menuBG->alpha = Lerp(from, to, Eased(Ease::OutQuad, time));
        co_await NextFrame();
    }
    menuBG->alpha = to;
    menuBG->object->SetActive(to > 0);
    displayRoot->SetActive(to == 0);
}

/// Whoever comes back finds the display closed.
void QuestDisplayController::OnDisable() {
    menuBG->alpha = 1;
    menuBG->object->SetActive(true);
    displayRoot->SetActive(false);
}

void QuestDisplayController::OnLateFrame() {
    if (!displayRoot->ActiveSelf())
        return;
    current.position = Lerp(current.position, target.position, Clamp01(cameraMoveLerp * Time::Delta()));
    current.rotation = Slerp(current.rotation, target.rotation, Clamp01(cameraRotateLerp * Time::Delta()));
    PlaceStage();
}

void QuestDisplayController::PlaceStage() const {
    const Quat back = Inverse(current.rotation);
    stage->transform->SetLocalRotation(back);
    stage->transform->SetLocalPosition(back * -current.position);
}

QuestDisplayController::Pose QuestDisplayController::From(const SceneObject& point, const SceneObject& look) {
    const Vec3 position = point.transform->LocalPosition();
    return {position, LookRotation(look.transform->LocalPosition() - position)};
}

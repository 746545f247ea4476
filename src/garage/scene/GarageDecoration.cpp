#include "garage/scene/GarageDecoration.h"

#include "engine/describe/Description.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

void StateMoveController::Describe(Description<StateMoveController>& d) {
    d.Field("normalPosition", &StateMoveController::normalPosition, Mark::Required);
    d.Field("moveAwayPosition", &StateMoveController::moveAwayPosition, Mark::Required);
    d.Field("moveAwayStates", &StateMoveController::moveAwayStates);
    d.Field("moveLerp", &StateMoveController::moveLerp);
}

void StateMoveController::OnCreate() {
    MenuStateController::OnBeforeMenuStateChanged.Add(this, &StateMoveController::OnMenuStateChanging);
}

void StateMoveController::OnMenuStateChanging(std::string next, std::string) {
    currentTarget = std::ranges::count(moveAwayStates, next) > 0 ? moveAwayPosition : normalPosition;
    glide.Restart();
}

void StateMoveController::OnLateFrame() {
    if (!currentTarget)
        return;
    glide.Advance();
    transform->SetPosition(Lerp(transform->Position(), currentTarget->Position(), glide.Share(moveLerp)));
}

void SmoothRotationController::Describe(Description<SmoothRotationController>& d) {
    d.Field("rotationAxis", &SmoothRotationController::rotationAxis);
    d.Field("maxDegrees", &SmoothRotationController::maxDegrees);
    d.Field("rotationTime", &SmoothRotationController::rotationTime);
    d.Field("easingType", &SmoothRotationController::easingType);
}

void SmoothRotationController::OnStart() {
    originalRotation = transform->LocalRotation();
}

void SmoothRotationController::OnLateFrame() {
    timer = Repeat(timer + Time::Delta(), 2 * rotationTime);
    const float direction = timer < rotationTime ? 1 : -1;
    const float way = Tessaly::Easing::Tick(Repeat(timer / rotationTime, 1), easingType);
    transform->SetLocalRotation(originalRotation * AngleAxis(direction * maxDegrees * (2 * way - 1), rotationAxis));
}

void FakeGarageLight::Describe(Description<FakeGarageLight>& d) {
    d.Field("scaleCurve", &FakeGarageLight::scaleCurve);
    d.Field("fadeCurve", &FakeGarageLight::fadeCurve);
}

void FakeGarageLight::RemoveFrom(const SceneObject& kart) {
    for (const Ref<FakeGarageLight>& light : kart.AllInChildren<FakeGarageLight>(Inactive::Include))
        light->object->Destroy();
}

void FakeGarageLight::OnStart() {
    originalScale = transform->LocalScale().x;
}

void FakeGarageLight::OnLateFrame() {
    constexpr float step = 0.1f, leastFacing = 0.001f;
    const Ref<Camera> camera = Camera::Main();
    if (!camera)
        return;
    const Transform& eye = *camera->transform;
    const float facing = Clamp01(-Dot(transform->Forward(), eye.Forward()));
    const bool isAverted = facing < leastFacing;
    const bool isCovered = !isAverted && Physics::Segment(transform->Position(), eye.Position());
    const float wanted = isCovered ? 0 : scaleCurve.At(facing) * originalScale;
    transform->SetLocalScale(Vec3::one * (isAverted ? 0 : MoveTowards(transform->LocalScale().x, wanted, step)));
    for (const Ref<SpriteRenderer>& sprite : AllInChildren<SpriteRenderer>()) {
        sprite->transform->SetRotation(eye.Rotation());
        sprite->color.a = isAverted ? 0 : isCovered ? Clamp01(sprite->color.a - step) : fadeCurve.At(facing);
    }
}

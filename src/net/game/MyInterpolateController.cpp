/*
 * Places a model between the two poses in its target's `InterpolateData`, once a frame. OnStart
 * finds the data; until then, or without any, the pose getters return the object's own pose and
 * nothing is moved.
 */
#include "net/game/MyInterpolateController.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/game/InterpolateData.h"

void MyInterpolateController::Describe(Description<MyInterpolateController>& d) {
    d.Field("target", &MyInterpolateController::target);
    d.Field("interpolate", &MyInterpolateController::interpolate);
}

Ref<Transform> MyInterpolateController::DrawnPlace(const SceneObject& body) {
    const Ref<MyInterpolateController> model = body.InChildren<MyInterpolateController>();
    return model ? model->transform : body.transform;
}

void MyInterpolateController::OnStart() {
    // A target that was set beforehand wins over the parent.
    if (!target)
        target = transform->Parent();
    if (target)
        data = target->Get<InterpolateData>();
}

void MyInterpolateController::OnLateFrame() {
    if (interpolate && data)
        transform->SetPose(GetPosition(), GetRotation());
}

Vec3 MyInterpolateController::GetPosition() const {
    if (!data)
        return transform->Position();
    // A quarter of the way into a step, a move from x = 2 to x = 4 is drawn at 2.5. The picture
    // thus trails the latest step by up to one step.
    return Lerp(data->interpolatePositionFrom, data->interpolatePositionTo, Time::StepFraction());
}

Quat MyInterpolateController::GetRotation() const {
    if (!data)
        return transform->Rotation();
    return Slerp(data->interpolateRotationFrom, data->interpolateRotationTo, Time::StepFraction());
}

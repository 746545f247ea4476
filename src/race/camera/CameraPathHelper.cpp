#include "race/camera/CameraPathHelper.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/SplineSampler.h"

namespace {

Vec3 PointOn(const Ref<SplineSampler>& spline, float t) {
    return spline ? spline->Evaluate(t).GetPosition() : Vec3::zero;
}

} // namespace

void CameraPathHelper::Describe(Description<CameraPathHelper>& d) {
    d.Field("moveSpline", &CameraPathHelper::moveSpline);
    d.Field("lookSpline", &CameraPathHelper::lookSpline);
}

Vec3 CameraPathHelper::GetPosition(float t) const {
    return PointOn(moveSpline, t);
}

Vec3 CameraPathHelper::GetLookTarget(float t) const {
    return PointOn(lookSpline, t);
}

Ref<Transform> CameraPathHelper::GetMoveSpline() const {
    return moveSpline ? moveSpline->transform : nullptr;
}

Ref<Transform> CameraPathHelper::GetLookSpline() const {
    return lookSpline ? lookSpline->transform : nullptr;
}

void CameraPathHelper::Chase(Transform& camera, Vec3 position, Vec3 lookTarget, float dt) {
    const Vec3 reached = Lerp(camera.Position(), position, dt * 20);
    camera.SetPose(reached, Slerp(camera.Rotation(), LookRotation(lookTarget - reached), dt * 15));
}

void CameraPathSet::Describe(Description<CameraPathSet>& d) {
    d.Field("cameraPaths", &CameraPathSet::cameraPaths);
}

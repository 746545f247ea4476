/*
 * Fits a downward orthographic camera to the drive zone, whose scale is taken as half its size,
 * and destroys its object in the second late frame.
 */
#include "race/camera/ScenePrepareCamera.h"

#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "race/core/SceneReferences.h"

void ScenePrepareCamera::OnStart() {
    const Transform& zone = *SceneReferences::Instance()->driveZone;
    const Vec3 halfSize = zone.LocalScale();
    transform->SetPose(zone.Position() + Vec3::up * halfSize.y, Quat::FromEuler(90, 0, 0));

    Camera& camera = *Get<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = halfSize.z;
    // The camera stands on the zone's top, so twice the half height reaches its floor.
    camera.far = 2 * halfSize.y;
    camera.order = -100;
}

void ScenePrepareCamera::OnLateFrame() {
    if (rendered)
        object->Destroy();
    rendered = true;
}

#pragma once

#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

/// 1 if the world's right is on the right of the picture, -1 if it is on the left. A person steers by the picture, so
/// this asks the camera and not the track.
inline float RightOnScreen() {
    const Camera& camera = *Camera::Main();
    const Transform& eye = *camera.transform;
    return Sign(camera.WorldToViewport(eye.Position() + eye.Forward() + eye.Right()).x - 0.5f);
}

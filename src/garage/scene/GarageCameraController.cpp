#include "garage/scene/GarageCameraController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float introDistance = 6;

/// On narrow screens it opens further, or the kart's rear would be cut off beside the screen's cards.
float FieldOfViewFor(const CameraLookDef& framing, const Camera& camera) {
    constexpr float narrowestAspect = 1.6f;
    const float zoomOut = std::max(1.0f, narrowestAspect / camera.Aspect());
    return 2 * std::atan(std::tan(framing.fov * degreesToRadians / 2) * zoomOut) / degreesToRadians;
}

} // namespace

void CameraLookDef::Describe(Description<CameraLookDef>& d) {
    d.Field("menuState", &CameraLookDef::menuState);
    d.Field("position", &CameraLookDef::position);
    d.Field("look", &CameraLookDef::look);
    d.Field("fov", &CameraLookDef::fov);
}

void GarageCameraController::Describe(Description<GarageCameraController>& d) {
    d.Field("cameraLooks", &GarageCameraController::cameraLooks);
    d.Field("camera", &GarageCameraController::camera, Mark::Required);
    d.Field("moveLerp", &GarageCameraController::moveLerp);
    d.Field("rotateLerp", &GarageCameraController::rotateLerp);
    d.Field("fovLerp", &GarageCameraController::fovLerp);
}

void GarageCameraController::InitGarageCamera(const std::string& menuState, bool playIntro) {
    Log::Info("init garage camera, state:" + menuState);
    for (std::size_t index = 0; index < cameraLooks.size(); ++index) {
        if (cameraLooks[index].menuState != menuState)
            continue;
        currentLook = index;
        glide.Restart();
        Log::Info("found garage camera menu state settings");
    }
    if (!playIntro)
        return;
    const CameraLookDef& framing = cameraLooks.at(currentLook);
    const Vec3 direction = Normalise(framing.look->Position() - framing.position->Position());
    camera->fieldOfView = FieldOfViewFor(framing, *camera);
    camera->transform->SetPose(framing.look->Position() - direction * introDistance, LookRotation(direction));
    glide.Skip();
}

void GarageCameraController::OnLateFrame() {
    if (!camera->object->ActiveInHierarchy())
        return;
    glide.Advance();
    const CameraLookDef& framing = cameraLooks.at(currentLook);
    Transform& eye = *camera->transform;
    eye.SetPosition(Lerp(eye.Position(), framing.position->Position(), glide.Share(moveLerp)));
    eye.SetRotation(
        Lerp(eye.Rotation(), LookRotation(framing.look->Position() - eye.Position()), glide.Share(rotateLerp)));
    camera->fieldOfView = Lerp(camera->fieldOfView, FieldOfViewFor(framing, *camera), glide.Share(fovLerp));
}

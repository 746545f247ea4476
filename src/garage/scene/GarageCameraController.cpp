#include "garage/scene/GarageCameraController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float introDistance = 6;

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
    camera->fieldOfView = framing.fov;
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
    camera->fieldOfView = Lerp(camera->fieldOfView, framing.fov, glide.Share(fovLerp));
}

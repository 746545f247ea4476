#pragma once

#include "engine/scene/Component.h"
#include "garage/scene/SoftStart.h"

#include <string>
#include <vector>

class Camera;
class Transform;

/// How the garage is framed behind one screen.
struct CameraLookDef {
    static void Describe(Description<CameraLookDef>& d);

    std::string menuState;
    Ref<Transform> position, look;
    float fov = 60;
};

/// Glides the garage's camera to the framing of the current screen.
class GarageCameraController : public Component {
public:
    static void Describe(Description<GarageCameraController>& d);

    /// A screen without a framing keeps the last. With `playIntro` the camera comes in from further away.
    void InitGarageCamera(const std::string& menuState, bool playIntro);
    void OnLateFrame() override;

private:
    /// The first holds until a screen has chosen one.
    std::vector<CameraLookDef> cameraLooks;
    Ref<Camera> camera;
    float moveLerp = 10, rotateLerp = 10, fovLerp = 10;

    std::size_t currentLook = 0;
    SoftStart glide;
};

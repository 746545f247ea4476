#pragma once

#include "core/actions/Easing.h"
#include "engine/math/Curve.h"
#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "garage/scene/SoftStart.h"

#include <string>
#include <vector>

/// Moves its object aside on some screens, and back on the others.
class StateMoveController : public Component {
public:
    static void Describe(Description<StateMoveController>& d);

    void OnCreate() override;
    void OnLateFrame() override;

    /// At once, without the glide.
    void Arrive() const { transform->SetPosition(currentTarget->Position()); }

private:
    void OnMenuStateChanging(std::string next, std::string previous);

    Ref<Transform> normalPosition, moveAwayPosition;
    std::vector<std::string> moveAwayStates;
    float moveLerp = 10;

    Ref<Transform> currentTarget;
    SoftStart glide;
};

/// Swings its object slowly back and forth.
class SmoothRotationController : public Component {
public:
    static void Describe(Description<SmoothRotationController>& d);

    void OnStart() override;
    void OnLateFrame() override;

    Vec3 rotationAxis = Vec3::forward;
    float maxDegrees = 20;
    /// From one side to the other.
    float rotationTime = 10;
    Tessaly::EasingType easingType = Tessaly::EasingType::LINEAR;

private:
    Quat originalRotation;
    float timer = 0;
};

/// A lamp's flare, made of the sprites below it. It grows as the lamp turns to the camera, and goes out behind things.
class FakeGarageLight : public Component {
public:
    static void Describe(Description<FakeGarageLight>& d);
    /// For a kart that another than the main camera looks at.
    static void RemoveFrom(const SceneObject& kart);

    void OnStart() override;
    void OnLateFrame() override;

    /// Both by how squarely the lamp faces the camera.
    Curve scaleCurve, fadeCurve;

private:
    float originalScale = 1;
};

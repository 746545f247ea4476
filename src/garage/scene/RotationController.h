#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

#include <deque>
#include <string>

/// Turns a stage while the player drags, lets it coast, and brings it back to rest.
class RotationController : public Component {
public:
    static void Describe(Description<RotationController>& d);

    void OnCreate() override;
    void OnLateFrame() override;

    void OnBeginDrag() { velocities.clear(); }
    /// In pixels of a screen that is 1280 wide.
    void OnRotate(Vec2 rotateAmount);
    void OnEndDrag();
    /// While it is on, dragging up and down tips the stage towards the camera.
    void ChangeYAxisRotation(bool tilts);
    /// Turns to where it shows what stands on it from behind, and comes to rest there from now on.
    void ShowRear(bool shows);

    /// Off while drags are meant for something else.
    bool moveCamera = true;
    /// Seconds after the last drag; a negative value leaves the stage as it was left.
    float resetRotationTime = 2;

private:
    void OnMenuStateChanged(std::string);
    void Place() const;
    float RestAngle() const { return showsRear ? rearAngle : defaultAngle; }

    float defaultAngle = 0, rearAngle = 0;
    /// Degrees for each pixel.
    float rotateSpeed = 0.5f;
    /// The share of its speed that is left after a second.
    float rotateInertia = 0.3f;
    /// The share of the way to rest that is gone in a sixtieth of a second.
    float resetRotationLerpValue = 0.1f;
    /// How far a stage that is tipped on its side is raised, so that what stands on it stays above the floor.
    float tiltLift = 0;

    Vec3 restPosition;
    /// From rest, in degrees: about the upright, and towards the camera.
    Vec2 angles;
    Vec2 velocity;
    std::deque<Vec2> velocities;
    float resetRotationTimer = 0;
    bool rotating = false;
    bool YAxisRotation = false;
    bool showsRear = false;
    /// On its way there, whatever else holds it still.
    bool isSentToRest = false;
};

#pragma once

#include "engine/scene/SceneObject.h"

class KartAIController;
class KartPhysicsController;
class KartPhysicsSettings;
class LapCheck;

/// Turns touches, keys, a pad's stick or the device's tilt into steering; the kart accelerates by itself. On a
/// computer-driven kart it only keeps the timers that the drift rules read.
class KartInputController : public Component {
public:
    static void Describe(Description<KartInputController>& d);

    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
    void OnFrame() override;

    /// Hands the kart to its computer driver.
    void EnableAI(bool setSpectate);

    float gyroSteeringWithDeadzone() const;
    /// The steering went to another side in the last frame. No steering counts as the right side.
    bool InputHasChanged() const;
    float GetInputTime() const { return inputTimer; }
    float GetNoInputTime() const { return noInputTimer; }
    float GetSameInputTime() const { return sameInputTimer; }
    float GetLastSteerInput() const { return lastSteerInput; }

    /// The strength that a touch begins with, and the seconds in which it grows to full.
    float inputStartIntensity = 0.3f;
    float inputDelay = 1;
    /// The same for a key, which players tap where a thumb would rest.
    float keyStartIntensity = 0.65f;
    float keyDelay = 0.4f;
    float gyroDeadzone = 0.1f;
    /// The thumb that held the throttle at the start must not steer.
    float steerIgnoreTime = 1;

private:
    void ReadMirroring();
    void ReadControlType();
    void OnPlayerFinished(Ref<LapCheck> lapCheck);
    bool IsComputerDriven() const;
    void Steer(float frameTime);
    bool ReadTilt();
    /// At any time, whichever control is chosen: a pad that is plugged in is meant to steer.
    bool ReadStick();
    /// `lean` is the device's or the stick's, to the right, from -1 to 1.
    bool SteerBy(float lean, float strength);
    float BeyondDeadzone(float lean) const;
    bool ReadTouches(float startDampen);
    bool ReadKeys(float startDampen);
    float Grown(float startIntensity, float delay) const;
    /// As seen on the screen: on a mirrored track the kart turns the other way.
    void Turn(bool left);
    void RunTimers(bool steering, float frameTime);

    Ref<KartPhysicsSettings> physicsSettings;
    Ref<KartPhysicsController> kartPhysics;
    Ref<KartAIController> aiController;

    float noInputTimer = 0;
    float inputTimer = 0;
    float sameInputTimer = 0;
    float lastSteerInput = 0;
    float steerInputTo = 0;
    float oldSteerInputTo = 0;
    double lastStepSeen = -1;
    float steerIgnoreTimer = 0;
    bool mirrorInput = false;
    bool useTiltControls = false;
    float gyroSensMultiplier = 1;
    bool leftKeyIsOlder = false;
};

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

class DamageController;
class KartInputController;
class KartPhysicsController;
class KartPhysicsSettings;

/// Decides when a kart drifts. There is no button: a fast kart that slides far enough starts to, and is then held in
/// the slide until the driver lets go, steers out of it, slows down or is hit.
class DriftController : public Component {
public:
    static void Describe(Description<DriftController>& d);

    void OnCreate() override;
    void ManualFixedUpdate(float dt);

    bool IsDrifting() const { return drifting || oldGhostDrifting; }
    /// 1 while the kart slides to its right, that is in a left turn; else -1.
    int CurrentDriftDirection() const { return driftDirection; }
    bool CanStartDrift() const;
    /// The kart is in no state to go on drifting.
    bool ForceEndDrift();

    void StartDrift(int direction);
    void ForceStartDrift(int direction) { StartDrift(direction); }
    void EndDrift(bool normalEnd);
    /// A normal end that also takes a little of the slide out.
    void ManualEndDrift();
    /// For karts that others drive.
    void SetDrift(bool drift);
    /// Raises the events for a recorded kart.
    void HandleGhostDrift(bool ghostDrifting);

    Event<> OnDriftStart;
    /// With the sideways share of the motion, 0 to 1.
    Event<float> OnDriftStay;
    /// True for a normal end, which earns the boost.
    Event<bool> OnDriftEnd;

    /// How long a kart may be too slow or go backwards.
    float forceEndDriftTime = 0.4f;

private:
    bool IsFasterThan(float shareOfTopSpeed) const;
    void CheckStart(int direction, float side, float dt);
    void FollowDirection(int direction, float dt);
    void CheckEnd(int direction, float side, float dt);
    void HoldSlide(int direction, float side, float speed, float dt);

    Ref<KartPhysicsController> kartPhysics;
    Ref<KartPhysicsSettings> physicsSettings;
    Ref<KartInputController> kartInput;
    Ref<DamageController> damageController;

    bool drifting = false;
    int driftDirection = 1;
    float directionTimer = 0;
    float forceEndDriftTimer = 0;
    float airTimer = 0;
    bool oldGhostDrifting = false;
};

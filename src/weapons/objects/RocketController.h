#pragma once

#include "weapons/core/BaseSpawnable.h"
#include "weapons/objects/RocketFlight.h"

/// A rocket that flies ahead along the track until it finds a kart, and then homes in on it. The owner decides the
/// lock; from then on every device flies its own copy and applies the hit by itself.
class RocketController : public BaseSpawnable {
public:
    static void Describe(Description<RocketController>& d);

    void OnDestroy() override;

    /// Null while it follows the track.
    const Player* GetTarget() const { return targetPlayer.get(); }

    RocketFlight::Tuning flight;
    /// Degrees a second that `model` rolls.
    float rotateSpeed = 100;
    Ref<Transform> model;
    /// Seconds until one that has found nobody blows up.
    float lifeTime = 12;
    /// Seconds until the first search, and between two.
    float minLockOnTime = 0.3f;
    float searchTime = 0.5f;
    /// A target must lie between these distances.
    float minTargetRadius = 10;
    float maxTargetRadius = 20;
    /// Seconds from the lock to the hit, which is the victim's time to react.
    float minExplodeTime = 1;
    float hitRadius = 2;
    /// The others are told that it hits so many seconds after the lock.
    float lockTime = 2;

protected:
    bool UpdateLocally() const override { return GetTarget(); }
    bool IgnoreData() const override { return GetTarget(); }
    bool SendsUdpData() const override { return true; }
    void OnSpawn() override;
    void UpdateFixedLogic() override;

    virtual bool IsWorthHunting(const LapCheck&) const { return true; }
    virtual void Expire() { SendDamage({}); }
    /// After each step towards the target.
    virtual void CheckHit(SceneObject& target);
    /// How many of its kind are locked on the player.
    virtual int& MissilesOnPlayer() const;

    bool HasReached(const SceneObject& target) const;
    void ClearHere();

    /// Seconds since the lock.
    float explodeTimer = 0;

private:
    void Hunt(float deltaTime);
    void FollowTrack(float deltaTime);
    void SearchForTarget();
    void SetTarget(std::shared_ptr<Player> member);
    void SetTargetRemote(const std::vector<PackedValue>& arguments);

    /// Begun by the first step that runs on this device.
    std::optional<RocketFlight> course;
    std::shared_ptr<Player> targetPlayer;
    float lifeTimer = 0;
    float searchTimer = 0;
};

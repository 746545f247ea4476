#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <cstdint>
#include <memory>
#include <string>

class KartPhysicsController;
class Player;

/// Applies a hit to its kart on this device: the kart loses its boosts and half its speed, and is stunned for a
/// moment.
class DamageController : public Component {
public:
    void OnCreate() override;

    void ManualFixedUpdate();
    /// Does nothing to a kart that was stunned within the last one and a half seconds.
    void ReceiveDamageThisClient(std::uint32_t shooterID, std::string weaponID);

    bool IsTakingDamage() const { return takingDamage; }
    std::shared_ptr<Player> GetPlayer() const;
    std::uint32_t GetPlayerID() const;

    /// Shooter, target, weapon.
    static Event<std::uint32_t, std::uint32_t, std::string> OnTakeDamage;

    bool takingDamage = false;
    /// Seconds since the last stun began.
    float DamageTimer = 10;

private:
    bool PayWithCharge(float share);

    Ref<KartPhysicsController> kartPhysics;
};

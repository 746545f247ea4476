#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class KartPhysicsController;
class Player;

/// Applies a hit to its kart on this device: the kart spins or flips, loses its boosts and half its speed, and is
/// stunned for a moment. An EMP slows it for longer instead.
class DamageController : public Component {
public:
    void OnCreate() override;

    void ManualFixedUpdate();
    /// Within one and a half seconds of a stun a hit is only seen and heard, unless it is an EMP. So is every hit
    /// on an overcharged kart.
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
    /// The shooter is null when they have left the room.
    void PlayHitEffect(const Player* shooter, std::string_view weaponID) const;
    bool PayWithCharge(float share);
    void React(std::string_view weaponID);
    void Stun(float speedKept);

    Ref<KartPhysicsController> kartPhysics;
};

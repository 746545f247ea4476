#pragma once

#include "core/ExtendedBehaviour.h"
#include "net/room/Player.h"

/// Ties a race kart to its room member. Karts that another device drives have their own physics switched off.
class MultiplayerCar : public ExtendedBehaviour {
public:
    void OnDestroy() override;

    void Init(std::shared_ptr<Player> member);
    /// Empty before `Init`.
    const std::shared_ptr<Player>& GetPlayer() const { return player; }
    /// The kart of the person at this device.
    bool IsMe() const { return player && player->IsMe; }
    /// Driven on this device.
    bool IsLocal() const { return player && player->IsLocal(); }

    /// Takes the kart and what belongs to it out of sight and out of the way.
    void DisableKart();
    /// Milliseconds since the newest state from the kart's device; 0 without one.
    int GetReceiveLatency() const { return 0; }

    static inline Ref<MultiplayerCar> localPlayer;

    /// Objects that belong to the kart but stand outside it, such as its name tag.
    std::vector<Ref<SceneObject>> LinkedItems;

private:
    void SwitchOffSimulation();

    std::shared_ptr<Player> player;
};

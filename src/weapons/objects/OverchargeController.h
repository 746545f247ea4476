#pragma once

#include "presentation/effects/ParticleManager.h"
#include "weapons/core/BaseSpawnable.h"

class LapCheck;

/// The chili: for a while its kart is boosted, can't be hit, and knocks over everybody it touches, once each. The
/// better the kart's position, the sooner it burns out.
class OverchargeController : public BaseSpawnable {
public:
    void OnDestroy() override;
    bool IsOnTrack() const override { return false; }

protected:
    bool UpdateLocally() const override { return true; }
    void OnSpawn() override;
    void UpdateFixedLogic() override;

private:
    void ReadConfiguration();
    void CheckDamage();

    /// What is left to burn; at a rate of 1 it is seconds.
    float length = 7;
    /// Burnt in a second, by race position; never empty.
    std::vector<float> decayRatePerPosition{2, 1.5f, 1.2f, 1, 0.9f, 0.8f, 0.7f};
    Ref<LapCheck> lapCheck;
    std::vector<std::uint32_t> previouslyHitPlayers;
    std::shared_ptr<ParticleManager::ExplosionInstance> particle;
};

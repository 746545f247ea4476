#pragma once

#include "engine/base/Event.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string_view>
#include <vector>

class LapCheck;
class Material;
class Particles;
class Player;
struct PackedValue;

/// The effects of a race: the smoke and dust that all karts share, and a pool of one-shot effects, so that none is
/// created or destroyed once the pool is warm. It also moves the arrows of the boost pads.
class ParticleManager : public Component {
public:
    /// A pooled effect while it is in use.
    struct ExplosionInstance {
        /// The template whose pool it goes back to; may be empty.
        Ref<SceneObject> original;
        Ref<SceneObject> effectObject;
        // By the manager's own clock.
        float spawnTime = 0;
        float lifeTime = 0;
    };

    static void Describe(Description<ParticleManager>& d);
    /// Empty outside a race.
    static const Ref<ParticleManager>& Instance() { return instance; }

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

    const Ref<Particles>& SmokeParticles() const { return smokeParticles; }
    const Ref<Particles>& GrassParticles() const { return grassParticles; }
    const Ref<Particles>& SandParticles() const { return sandParticles; }
    const Ref<Particles>& WaterParticles() const { return waterParticles; }

    void CreateExplosion(Vec3 position, std::string_view weaponID, const Ref<Transform>& parent = {});
    void CreatePlayerExplosion(const Player& player, Vec3 offset, std::string_view weaponID, bool sendRPC);
    // There is one system for each of these two: a new hit takes it from the last.
    void CreateKartCollisionEffect(const Ref<Transform>& parent, Vec3 position);
    void CreateKartHazardHitEffect(const Ref<Transform>& parent, Vec3 position);
    void CreateItemDestroyEffect(Vec3 position);
    void CreateLightningRod(const Ref<Transform>& parent, const Ref<Transform>& target);
    void CreateSnowmanImpact(const Ref<Transform>& parent, Vec3 position);
    void CreateBoxExplosion(const Ref<Transform>& parent, Vec3 localPosition);
    void CreateChargeEffect(const Ref<Transform>& parent, Vec3 localPosition);
    std::shared_ptr<ExplosionInstance> CreateOverChargeEffect(const Ref<Transform>& parent, Vec3 localPosition,
                                                              float length);

    /// An active copy of the template, from its pool if there is one.
    Ref<SceneObject> GetInstance(const Ref<SceneObject>& original);
    std::shared_ptr<ExplosionInstance> AddExplosionInstance(const Ref<SceneObject>& effect,
                                                            const Ref<SceneObject>& original, float lifeTime);
    /// It ends in the next frame.
    void RemoveExplosionInstance(ExplosionInstance& explosion) const { explosion.lifeTime = timer - 1; }

    /// With the place of an explosion that the camera should feel.
    static inline Event<Vec3> ShakeOnExplosion;

    Ref<Particles> smokeParticles, grassParticles, sandParticles, waterParticles, itemDestroyParticles;
    Ref<SceneObject> defaultExplosion, soapExplosion, hornEffect, empHitEffect, empShootEffect, overchargeEffect;
    Ref<SceneObject> lightningRod, kartHitEffect, chargeEffect, bigRocketExplosion, hazardHitEffect, boxExplosion;
    Ref<SceneObject> snowmanImpact, finishConfetti;
    Ref<Material> boostPadMaterial;
    int initialPoolSize = 3;

private:
    struct Pool {
        Ref<SceneObject> original;
        std::vector<Ref<SceneObject>> free;
    };

    std::vector<Ref<SceneObject>>& FreeCopiesOf(const Ref<SceneObject>& original);
    void PutAway(const Ref<SceneObject>& effect, const Ref<SceneObject>& original);
    std::shared_ptr<ExplosionInstance> Show(const Ref<SceneObject>& original, const Ref<Transform>& parent,
                                            Vec3 localPosition, float lifeTime);
    void ShowAt(const Ref<SceneObject>& original, const Ref<Transform>& parent, Vec3 position);
    void PlayHit(Ref<Particles>& system, const Ref<SceneObject>& original, const Ref<Transform>& parent, Vec3 position);
    void CelebrateFinish(Ref<LapCheck> kart);
    void OnRemoteExplosion(const std::vector<PackedValue>& arguments);
    void OnRemotePlayerExplosion(const std::vector<PackedValue>& arguments);

    static inline Ref<ParticleManager> instance;

    std::vector<Pool> particlePool;
    std::vector<std::shared_ptr<ExplosionInstance>> explosionInstances;
    Ref<Particles> hitParticles, hazardHitParticles;
    float boostPadOffset = 0;
    float timer = 0;
};

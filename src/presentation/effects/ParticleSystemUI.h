#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <vector>

class Image;
class Material;
class RectTransform;
class Sprite;

/// One image that a ParticleSystemUI sends flying. Its object is inactive while it waits in the pool.
class UIParticle : public Component {
public:
    struct Flight {
        float speed = 0;
        float lifetime = 0;
        Color startColor, endColor;
        float rotationSpeed = 0;
        float size = 1;
        float gravity = 0;
        Vec2 direction;
    };

    void OnLateFrame() override;

    void Launch(const Curve& curve, const Flight& newFlight);

private:
    void Land();

    Ref<RectTransform> rectTransform;
    Ref<Image> image;
    bool active = false;
    Flight flight;
    Curve sizeCurve;
    Vec2 velocity, gravityVector;
    float lifeTimeTimer = 0;
};

/// A particle emitter for menus. Its particles are images, all made when it starts.
class ParticleSystemUI : public Component {
public:
    /// MANUAL ones wait for `Emit`.
    enum class EmitMode { CONTINUOUS, BURST, MANUAL };
    enum class EmitShape { CIRCLE, BOX };
    enum class DirectionType { SHAPE, RANDOM, VECTOR2 };

    static void Describe(Description<ParticleSystemUI>& d);

    void OnStart() override { FillPool(); }
    void OnFrame() override;

    /// As many of them as are free.
    void Emit(int count);
    void LaunchParticle(UIParticle& particle);

    int maxParticleCount = 100;
    Ref<Material> particleMaterial;
    Ref<Sprite> particleSprite;
    EmitMode emitMode = EmitMode::CONTINUOUS;
    EmitShape emitShape = EmitShape::CIRCLE;
    DirectionType directionType = DirectionType::SHAPE;
    Vec2 particleDirection;
    float continuousInterval = 0.1f;
    float burstInterval = 3;
    int burstParticleCount = 5;
    float emitRadiusCircle = 0;
    Vec2 boxHalfExtents;
    float minSpeed = 0, maxSpeed = 0;
    float minLifetime = 0, maxLifetime = 0;
    float minRotationSpeed = 0, maxRotationSpeed = 0;
    float minParticleSize = 0, maxParticleSize = 0;
    float particleGravity = 0;
    Color startColorA, startColorB, endColorA, endColorB;
    Curve sizeCurve;

private:
    /// Where in the shape a particle begins, and the way out of the shape from there.
    struct Origin {
        Vec2 offset, outwards;
    };

    void FillPool();
    bool TryLaunch(int count);
    Origin DrawOrigin() const;
    Vec2 DrawDirection(const Origin& origin) const;

    std::vector<Ref<UIParticle>> pooledParticles;
    float timer = 0;
};

#include "core/widgets/TransferSequence.h"

#include "engine/animation/Tween.h"
#include "engine/base/Random.h"
#include "engine/interface/RectTransform.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

namespace {

using Configuration = TransferSequence::SequenceConfiguration;

constexpr float pauseOnRing = 0.5f;
constexpr float longestStagger = 0.1f;
constexpr int particlesPerIcon = 2;

struct Icon {
    Ref<SceneObject> object;
    Vec3 ownScale;
    float maxScale = 1;
    Vec3 ringOffset;
    Vec3 randomAngle;
};

Icon MakeIcon(const Configuration& configuration, int index, int count) {
    Icon icon{.object = SceneObject::Create(configuration.Prefab, configuration.Start->object)};
    icon.ownScale = icon.object->transform->LocalScale();
    icon.maxScale = Random::looks.Float(1, 1.5f);
    const float side = Random::looks.Int(0, 2) == 1 ? -1 : 1;
    const float jitter = Random::looks.Float(0, 0.5f);
    const float radius = Random::looks.Float(0.45f, 1);
    icon.randomAngle.z = Random::looks.Float(-30, 30);

    const float angle = 2 * pi / static_cast<float>(count) * (static_cast<float>(index) + jitter * side);
    icon.ringOffset = {radius * std::sin(angle), radius * std::cos(angle), 0};
    return icon;
}

void Burst(const Configuration& configuration, const Icon& icon) {
    if (!icon.object)
        return;
    if (configuration.ParticleSystem)
        configuration.ParticleSystem->Emit(particlesPerIcon);
    Tween::Move(icon.object, configuration.Start->Position() + icon.ringOffset, configuration.SpawnMoveDuration,
                Ease::OutBack);
    Tween::Scale(icon.object, icon.ownScale * icon.maxScale, configuration.SpawnScaleDuration, Ease::OutCubic);
    Tween::Rotate(icon.object, icon.randomAngle, configuration.SpawnRotateDuration, Ease::OutQuad);
}

void Fly(const Configuration& configuration, const Icon& icon) {
    if (!configuration.Target)
        return;
    Tween::Rotate(icon.object, Vec3::zero, configuration.StartRotateDuration, Ease::OutQuad);
    Tween::Move(icon.object, configuration.Target->Position(), configuration.StartMoveDuration, Ease::OutQuad);
    Tween::Scale(icon.object, icon.ownScale, configuration.StartScaleDuration, Ease::OutQuad);
}

void Remove(const Icon& icon) {
    if (icon.object)
        icon.object->Destroy();
}

} // namespace

Routine TransferSequence::Play(SequenceConfiguration configuration, float waitTime) {
    co_await NextFrame();
    const int count = configuration.Start ? Clamp(configuration.AmountToSpawn, minAmountToSpawn, maxAmountToSpawn) : 0;
    float stagger = 0;
    for (int i = 0; i < count; ++i) {
        const Icon icon = MakeIcon(configuration, i, count);
        stagger += Random::looks.Float(0, longestStagger);
        Tween::Sequence()
            .Call([configuration, icon] { Burst(configuration, icon); })
            .Wait(pauseOnRing + stagger)
            .Call([configuration, icon] { Fly(configuration, icon); })
            .Wait(configuration.StartMoveDuration)
            .Call([icon] { Remove(icon); })
            .Run();
    }
    co_await Seconds(waitTime);
}

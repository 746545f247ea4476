/*
 * Turns a configuration into a `FlyIn`, plays it one frame later and then waits. `Play` takes the
 * configuration by value because a coroutine can go on after its caller's arguments are gone.
 */
#include "core/widgets/TransferSequence.h"

#include "core/widgets/FlyIn.h"
#include "engine/interface/RectTransform.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

namespace {

void FlyIcons(const TransferSequence::SequenceConfiguration& given) {
    constexpr int particlesPerIcon = 2;
    constexpr FlyIn::Range ringInWorld{0.45f, 1};
    // Dividing by this turns the ring's world radii into units of the start: a scale of 0.01 makes
    // 0.45 to 1 into 45 to 100. The scale must not be 0.
    const float unit = given.Start->WorldScale().x;
    FlyIn flyIn{.icon = given.Prefab,
                .parent = given.Start->object,
                .from = given.Start->Position(),
                .target = given.Target,
                .count =
                    Clamp(given.AmountToSpawn, TransferSequence::minAmountToSpawn, TransferSequence::maxAmountToSpawn),
                .radius = {ringInWorld.least / unit, ringInWorld.most / unit},
                .beginsUnseen = false};
    flyIn.burst.move.seconds = given.SpawnMoveDuration;
    flyIn.burst.scale.seconds = given.SpawnScaleDuration;
    flyIn.burst.rotate.seconds = given.SpawnRotateDuration;
    flyIn.flight.move.seconds = given.StartMoveDuration;
    flyIn.flight.scale.seconds = given.StartScaleDuration;
    flyIn.flight.rotate.seconds = given.StartRotateDuration;
    flyIn.Play();
    // The count is the clamped one, so a request for 50 icons emits 20 particles.
    if (given.ParticleSystem)
        given.ParticleSystem->Emit(particlesPerIcon * flyIn.count);
}

} // namespace

Routine TransferSequence::Play(SequenceConfiguration configuration, float waitTime) {
    co_await NextFrame();
    // Without a start no icons fly, but the wait still runs.
    if (configuration.Start)
        FlyIcons(configuration);
    co_await Seconds(waitTime);
}

/*
 * Turns what the kart's physics and boosts report into smoke, sparks, dust, flames and wheelies.
 * `Init` fetches the controllers and listens to their events; some handlers switch effects
 * directly, while the spark stage is just kept for the next physics step. `ManualFixedUpdate`
 * throws particles from the rear tyres and `ManualLateUpdate` moves the sparks to them, and both
 * need `Init` to have succeeded. The damage trail runs apart from this, in a routine with its own
 * timer.
 */
#include "presentation/karts/KartEffectsController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/render/Render.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/karts/DriftParticleHelper.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/TireVisualController.h"

namespace {

/// Shorter hops raise no dust.
constexpr double leastJumpSeconds = 0.3;

// Lies 0.4 of the radius below the tyre's origin: 0.2 lower for a radius of 0.5.
Vec3 SmokePoint(const TireVisualController& tire) {
    return tire.GetTirePositionLocal({0, -0.4f * tire.tireRadius, 0});
}

// A missing surface counts as the default one. That and other surfaces without dust give an empty
// reference, which the caller has to check.
Ref<Particles> DustOf(const Ref<SurfaceDef>& surface) {
    switch (surface ? surface->surfaceID : SurfaceDef::SurfaceID::DEFAULT) {
    case SurfaceDef::SurfaceID::GRASS:
        return ParticleManager::Instance()->GrassParticles();
    case SurfaceDef::SurfaceID::SAND:
        return ParticleManager::Instance()->SandParticles();
    case SurfaceDef::SurfaceID::WATER:
        return ParticleManager::Instance()->WaterParticles();
    default:
        return {};
    }
}

void SetPlaying(Particles& particles, bool playing) {
    if (playing)
        particles.Play();
    else
        particles.Stop();
}

} // namespace

void KartEffectsController::Describe(Description<KartEffectsController>& d) {
    d.Field("empDamageParticles", &KartEffectsController::empDamageParticles);
    d.Field("landingParticles", &KartEffectsController::landingParticles);
    d.Field("particleColor", &KartEffectsController::particleColor);
    d.Field("alpha", &KartEffectsController::alpha);
}

void KartEffectsController::Init() {
    const bool hasModel = static_cast<bool>(rearLeft);
    // The model is tested first, so a call that comes too early leaves `init` false and a later
    // one can still succeed. After that, further calls return here, and no handler is added twice.
    if (!hasModel || std::exchange(init, true))
        return;
    kartPhysics = Get<KartPhysicsController>();
    driftController = Get<DriftController>();
    boostController = Get<KartBoostController>();
    kartVisual = Get<KartVisualController>();
    Render::Rehearse(*object);

    boostController->OnBoostStart.Add(this, &KartEffectsController::OnBoostStart);
    boostController->OnBoostEnd.Add(this, &KartEffectsController::OnBoostEnd);
    boostController->OnSparkStateChanged.Add(this, &KartEffectsController::OnSparkStateChanged);
    kartPhysics->OnGlideStateChanged.Add(this, &KartEffectsController::OnGlideStateChanged);
    kartPhysics->OnGroundStateChanged.Add(this, &KartEffectsController::OnGroundStateChanged);
}

// The controllers are empty if `Init` never got past its first test, and then there is nothing to
// remove.
void KartEffectsController::OnDestroy() {
    if (boostController) {
        boostController->OnBoostStart.Remove(this, &KartEffectsController::OnBoostStart);
        boostController->OnBoostEnd.Remove(this, &KartEffectsController::OnBoostEnd);
        boostController->OnSparkStateChanged.Remove(this, &KartEffectsController::OnSparkStateChanged);
    }
    if (kartPhysics) {
        kartPhysics->OnGlideStateChanged.Remove(this, &KartEffectsController::OnGlideStateChanged);
        kartPhysics->OnGroundStateChanged.Remove(this, &KartEffectsController::OnGroundStateChanged);
    }
}

void KartEffectsController::ManualFixedUpdate() {
    if (disabled || !ParticleManager::Instance())
        return;
    ++frameCount;
    // Every second step of a drift smokes for certain and the others by chance, which keeps the
    // trail from looking regular.
    if (driftController->IsDrifting() && (frameCount % 2 == 0 || Random::looks.Int(0, 10) > 5)) {
        EmitSmoke(*rearRight);
        EmitSmoke(*rearLeft);
    }
    EmitDust(*rearRight);
    EmitDust(*rearLeft);
}

// A tyre in the air gives no smoke. The puffs take 0.6 of the kart's velocity, so they fall behind
// it without standing still.
void KartEffectsController::EmitSmoke(const TireVisualController& tire) {
    if (!tire.wheel->IsGrounded())
        return;
    const Particle smoke{.position = SmokePoint(tire),
                         .velocity = kartPhysics->velocity * 0.6f,
                         .lifetime = Random::looks.Float(0.3f, 0.5f),
                         .size = Random::looks.Float(1, 1.5f),
                         .rotation = 0,
                         .spin = 0,
                         .color = ColorAlpha(particleColor)};
    ParticleManager::Instance()->SmokeParticles()->Emit(smoke, 3);
    // A negative stage means no sparks. `DriftParticles` bursts on both sides at each call, so
    // with both rear tyres on the ground and 3 sparks a burst, each side gets 6 in such a step.
    if (sparkIndex >= 0)
        DriftParticles->Emit(sparkIndex);
}

// Needs no drift: a grounded tyre on a dusty surface throws one particle in each step. The upward
// part is small; a step of 0.02 seconds gives 0.1 metres a second.
void KartEffectsController::EmitDust(const TireVisualController& tire) {
    if (!tire.wheel->IsGrounded())
        return;
    if (const Ref<Particles> dust = DustOf(tire.wheel->wheelData.GetSurfaceDef()))
        dust->Emit({.position = SmokePoint(tire),
                    .velocity = kartPhysics->velocity * 0.8f + Vec3::up * Time::FixedStep() * 5,
                    .lifetime = Random::looks.Float(0.4f, 0.6f),
                    .size = Random::looks.Float(0.5f, 1),
                    .rotation = Random::looks.Float(0, 360),
                    .spin = Random::looks.Float(0, 360),
                    .color = Color::white},
                   1);
}

// Late in the frame, so that the sparks sit where the tyres are drawn. They lie 0.92 of a radius
// down, near the ground, and `DriftParticleDistance` outwards on either side.
void KartEffectsController::ManualLateUpdate() {
    if (disabled || !driftController->IsDrifting())
        return;
    const auto beside = [&](const TireVisualController& tire, float side) {
        return tire.GetTirePositionLocal({side * DriftParticleDistance, -0.92f * tire.tireRadius, 0});
    };
    DriftParticles->SetPosition(DriftParticleHelper::Side::LEFT, beside(*rearLeft, -1));
    DriftParticles->SetPosition(DriftParticleHelper::Side::RIGHT, beside(*rearRight, 1));
}

// The take-off is noted even while disabled, so a landing after that is still measured from the
// right moment. A hop of 0.2 seconds raises no dust, one of 0.5 does.
void KartEffectsController::OnGroundStateChanged(bool grounded) {
    if (!grounded)
        takeOffTime = Time::Now();
    else if (!disabled && landingParticles && Time::Now() - takeOffTime >= leastJumpSeconds)
        landingParticles->Play();
}

void KartEffectsController::OnBoostStart(BoostType type) {
    if (type != BoostType::NONE && !disabled)
        SetBoost(KartBoostController::GetBoostEffect(type), true);
}

void KartEffectsController::OnBoostEnd(BoostType type) {
    if (type != BoostType::NONE && !disabled)
        SetBoost(KartBoostController::GetBoostEffect(type), false);
}

// May be called again with the same effect without raising its count. The old effect has to end
// before the new one starts: its end may set the wheelie to `NO_EFFECT`, which would wipe out that
// of the new one.
void KartEffectsController::SetBoosting(BoostEffect effect) {
    const BoostEffect previous = std::exchange(lastActiveBoost, effect);
    if (effect == previous)
        return;
    if (previous != BoostEffect::NO_EFFECT)
        SetBoost(previous, false);
    if (effect != BoostEffect::NO_EFFECT)
        SetBoost(effect, true);
}

// Boosts of one size may overlap, so they are counted. If two small ones run and the first ends,
// the count falls from 2 to 1 and the flames stay; they go out at 0. Whatever is neither large nor
// medium counts as small, which is why `SetBoosting` keeps `NO_EFFECT` away.
void KartEffectsController::SetBoost(BoostEffect effect, bool enable) {
    const auto count = [&](int& boosts, SceneObject& flames) {
        // A boost that is cleared before it began ends without a start, which must not swallow all later flames.
        boosts = std::max(boosts + (enable ? 1 : -1), 0);
        flames.SetActive(boosts > 0);
        kartVisual->SetWheelie(boosts > 0 ? effect : BoostEffect::NO_EFFECT);
    };
    if (effect == BoostEffect::LARGE)
        count(largeCount, *violetBoost);
    else if (effect == BoostEffect::MEDIUM)
        count(mediumCount, *yellowBoost);
    else
        count(smallCount, *blueBoost);
}

// Nothing is thrown here: `EmitSmoke` reads the stage when a drifting tyre next smokes.
void KartEffectsController::OnSparkStateChanged(int sparkStage) {
    if (!disabled)
        sparkIndex = sparkStage;
}

void KartEffectsController::OnGlideStateChanged(bool isGliding) {
    SetPlaying(*GlideParticles, isGliding);
}

void KartEffectsController::ToggleEmpParticles(bool active) {
    SetPlaying(*empDamageParticles, active);
}

void KartEffectsController::PlayDamageTrail(float duration) {
    // The longer time wins and they are not added. With 0.5 seconds left, a call for 2 makes it 2,
    // and a call for 0.2 leaves 0.5. A routine already running picks up the new time by itself.
    damageTrailTimer = std::max(damageTrailTimer, duration);
    if (!damageTrailRoutine.Running())
        damageTrailRoutine = Start(RunDamageTrail());
}

Routine KartEffectsController::RunDamageTrail() {
    SetDamageTrailActive(true);
    while (damageTrailTimer > 0) {
        damageTrailTimer -= Time::Delta();
        co_await NextFrame();
    }
    SetDamageTrailActive(false);
}

void KartEffectsController::SetConstantDamageParticles(bool constant) {
    // The flag must change before the calls below, since `SetDamageTrailActive` refuses to stop
    // the trail while it is set. When it is cleared, the trail runs on for at least 0.2 seconds
    // and the routine then stops it.
    constantDamageParticles = constant;
    if (constant)
        SetDamageTrailActive(true);
    else
        PlayDamageTrail(0.2f);
}

void KartEffectsController::SetDamageTrailActive(bool active) {
    if (!damageTrailParticles)
        return;
    // A trail that already plays is not started again. A routine that runs out while the constant
    // trail is wanted leaves it playing.
    if (active != damageTrailParticles->IsPlaying() && (active || !constantDamageParticles))
        SetPlaying(*damageTrailParticles, active);
}

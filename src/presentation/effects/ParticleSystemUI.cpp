/*
 * Emits image particles in a menu from a pool of child objects. OnFrame launches them by a timer,
 * or other code calls Emit, and LaunchParticle draws a start and a random flight for each free
 * one. From then on the UIParticle moves, turns, scales and colours itself until its lifetime is
 * over, and Land switches its object off. That inactive state is what marks it as free for the
 * next launch.
 */
#include "presentation/effects/ParticleSystemUI.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/RectTransform.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

#include <algorithm>

namespace {

float Between(float a, float b) {
    return Random::looks.Float(a, b);
}

// Draws each channel on its own, so the result need not lie on the blend of the two: between red
// and blue it can also be magenta or nearly black.
Color Between(Color a, Color b) {
    return {Between(a.r, b.r), Between(a.g, b.g), Between(a.b, b.b), Between(a.a, b.a)};
}

// The point comes from a square, so diagonal directions are slightly more likely than straight
// ones.
Vec2 AnyDirection() {
    return Normalise(Vec2{Between(-1, 1), Between(-1, 1)});
}

bool IsFree(const Ref<UIParticle>& particle) {
    return !particle->object->ActiveSelf();
}

} // namespace

// Leaves the position and the age alone: LaunchParticle has set the first, and Land has put the
// second back to zero.
void UIParticle::Launch(const Curve& curve, const Flight& newFlight) {
    if (!image) {
        rectTransform = Get<RectTransform>();
        image = Get<Image>();
    }
    object->SetActive(true);
    flight = newFlight;
    sizeCurve = curve;
    transform->SetLocalScale({flight.size, flight.size, 0});
    velocity = flight.direction * flight.speed;
    // Turns the world's up into the parent's space, in which the anchored position counts, so
    // gravity stays vertical on a rotated emitter. A positive value pulls upwards, a negative one
    // down.
    gravityVector = transform->Parent()->DirectionToLocal(Vec3::up * flight.gravity).XY();
    active = true;
}

void UIParticle::OnLateFrame() {
    if (!active)
        return;
    // Tested before the timer moves on, so the frame that passes the lifetime is still drawn and
    // the particle lands in the next one.
    if (lifeTimeTimer > flight.lifetime) {
        Land();
        return;
    }
    const float seconds = Time::Delta();
    lifeTimeTimer += seconds;
    velocity += gravityVector * seconds;
    rectTransform->SetAnchoredPosition(rectTransform->AnchoredPosition() + velocity * seconds);

    const float age = InverseLerp(0, flight.lifetime, lifeTimeTimer);
    const float size = sizeCurve.At(age) * flight.size;
    image->SetColor(Lerp(flight.startColor, flight.endColor, age));
    transform->Turn({0, 0, seconds * flight.rotationSpeed});
    transform->SetLocalScale({size, size, 0});
}

void UIParticle::Land() {
    active = false;
    lifeTimeTimer = 0;
    rectTransform->SetAnchoredPosition(Vec2::zero);
    object->SetActive(false);
}

void ParticleSystemUI::Describe(Description<ParticleSystemUI>& d) {
    d.Field("maxParticleCount", &ParticleSystemUI::maxParticleCount);
    d.Field("particleMaterial", &ParticleSystemUI::particleMaterial);
    d.Field("particleSprite", &ParticleSystemUI::particleSprite);
    d.Field("emitMode", &ParticleSystemUI::emitMode);
    d.Field("emitShape", &ParticleSystemUI::emitShape);
    d.Field("directionType", &ParticleSystemUI::directionType);
    d.Field("particleDirection", &ParticleSystemUI::particleDirection);
    d.Field("continuousInterval", &ParticleSystemUI::continuousInterval);
    d.Field("burstInterval", &ParticleSystemUI::burstInterval);
    d.Field("burstParticleCount", &ParticleSystemUI::burstParticleCount);
    d.Field("emitRadiusCircle", &ParticleSystemUI::emitRadiusCircle);
    d.Field("boxHalfExtents", &ParticleSystemUI::boxHalfExtents);
    d.Field("minSpeed", &ParticleSystemUI::minSpeed);
    d.Field("maxSpeed", &ParticleSystemUI::maxSpeed);
    d.Field("minLifetime", &ParticleSystemUI::minLifetime);
    d.Field("maxLifetime", &ParticleSystemUI::maxLifetime);
    d.Field("minRotationSpeed", &ParticleSystemUI::minRotationSpeed);
    d.Field("maxRotationSpeed", &ParticleSystemUI::maxRotationSpeed);
    d.Field("minParticleSize", &ParticleSystemUI::minParticleSize);
    d.Field("maxParticleSize", &ParticleSystemUI::maxParticleSize);
    d.Field("particleGravity", &ParticleSystemUI::particleGravity);
    d.Field("startColorA", &ParticleSystemUI::startColorA);
    d.Field("startColorB", &ParticleSystemUI::startColorB);
    d.Field("endColorA", &ParticleSystemUI::endColorA);
    d.Field("endColorB", &ParticleSystemUI::endColorB);
    d.Field("sizeCurve", &ParticleSystemUI::sizeCurve);
}

// Only ever adds what is missing. Emit calls it too, so it works before OnStart and follows a
// raised maxParticleCount, while a lowered one removes nothing.
void ParticleSystemUI::FillPool() {
    while (std::ssize(pooledParticles) < maxParticleCount) {
        const Ref<SceneObject> particle = SceneObject::CreateEmpty("Particle", object, TypeOf<RectTransform>());
        particle->SetActive(false);
        const Ref<Image> image = particle->Add<Image>();
        image->SetMaterial(particleMaterial);
        image->SetSprite(particleSprite);
        image->takesPointer = false;
        pooledParticles.push_back(particle->Add<UIParticle>());
    }
}

void ParticleSystemUI::OnFrame() {
    if (emitMode == EmitMode::MANUAL)
        return;
    const bool isBurst = emitMode == EmitMode::BURST;
    timer += Time::Delta();
    // The timer goes back to zero only after a launch, so a refused one is tried again in each
    // frame. What exceeds the interval is dropped: with 0.1 seconds and frames of 0.016, a
    // particle leaves every seventh frame, at 0.112.
    if (timer >= (isBurst ? burstInterval : continuousInterval) && TryLaunch(isBurst ? burstParticleCount : 1))
        timer = 0;
}

// All or nothing, unlike Emit: a burst of 5 waits while only 4 are free. Keep burstParticleCount
// within maxParticleCount, or the burst never comes.
bool ParticleSystemUI::TryLaunch(int count) {
    if (std::ranges::count_if(pooledParticles, IsFree) < count)
        return false;
    Emit(count);
    return true;
}

void ParticleSystemUI::Emit(int count) {
    FillPool();
    for (const Ref<UIParticle>& particle : pooledParticles)
        if (IsFree(particle) && count-- > 0)
            LaunchParticle(*particle);
}

void ParticleSystemUI::LaunchParticle(UIParticle& particle) {
    const Origin origin = DrawOrigin();
    // Must be set for each launch, because Launch does not touch the position and the particle
    // flies on from wherever it is.
    particle.Get<RectTransform>()->SetAnchoredPosition(origin.offset);
    particle.Launch(sizeCurve, {.speed = Between(minSpeed, maxSpeed),
                                .lifetime = Between(minLifetime, maxLifetime),
                                .startColor = Between(startColorA, startColorB),
                                .endColor = Between(endColorA, endColorB),
                                .rotationSpeed = Between(minRotationSpeed, maxRotationSpeed),
                                .size = Between(minParticleSize, maxParticleSize),
                                .gravity = particleGravity,
                                .direction = DrawDirection(origin)});
}

ParticleSystemUI::Origin ParticleSystemUI::DrawOrigin() const {
    if (emitShape == EmitShape::CIRCLE) {
        const Vec2 outwards = AnyDirection();
        // The distance is drawn evenly, so particles crowd towards the centre. Even with a radius
        // of 0 they have a direction outwards.
        return {outwards * Between(0, emitRadiusCircle), outwards};
    }
    const Vec2 offset = Scale(boxHalfExtents, {Between(-1, 1), Between(-1, 1)});
    // Compares x and y as shares of their half extents, multiplied out so that a flat box causes
    // no division by zero. For extents 100 and 50 and the offset (60, 40), 3000 is less than 4000,
    // so the way out is up, although x is larger.
    const bool isNearerToSide = std::abs(offset.x) * boxHalfExtents.y > std::abs(offset.y) * boxHalfExtents.x;
    return {offset, isNearerToSide ? Vec2::right * Sign(offset.x) : Vec2::up * Sign(offset.y)};
}

Vec2 ParticleSystemUI::DrawDirection(const Origin& origin) const {
    if (directionType == DirectionType::VECTOR2)
        return Normalise(particleDirection);
    return directionType == DirectionType::RANDOM ? AnyDirection() : origin.outwards;
}

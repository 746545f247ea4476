/*
 * Simulates particle systems and passes them to the draw list. StepAll moves each active system's
 * clock; Step then drops the dead, emits at the steady rate and fires bursts. A particle keeps the
 * values it was born with, and ParticleQuads works out its present place and look from its age, so
 * nothing here moves it. `firstDeath` and `lastDeath` spare walks through `born`, which may hold
 * dead particles for a while. Play, Stop, Pause and Clear reach the systems below the object too.
 */
#include "engine/render/Particles.h"

#include "engine/describe/Description.h"
#include "engine/render/BuiltIn.h"
#include "engine/render/ParticleQuads.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace {

/// In one system, whatever its `limit` says.
constexpr int mostParticles = 20'000;

constexpr float prewarmStep = 0.05f;
/// An emitter that moves faster than this, in metres a second, has been put somewhere else and leaves no streak.
constexpr float fastestEmitter = 300;

float Pick(Random& chance, Vec2 range) {
    // Equal ends take no number from the generator, so widening a range shifts what later picks
    // draw from the same seed.
    return range.x == range.y ? range.x : chance.Float(range.x, range.y);
}

} // namespace

void Particles::Burst::Describe(Description<Burst>& d) {
    d.Field("at", &Burst::at);
    d.Field("count", &Burst::count);
}

void Particles::Describe(Description<Particles>& d) {
    d.Base<Renderer>();
    d.Field("material", &Particles::material);
    d.Field("playOnEnable", &Particles::playOnEnable);
    d.Field("looping", &Particles::looping);
    d.Field("duration", &Particles::duration);
    d.Field("prewarm", &Particles::prewarm);
    d.Field("localSpace", &Particles::localSpace);
    d.Field("overlay", &Particles::overlay);
    d.Field("limit", &Particles::limit);
    d.Field("rate", &Particles::rate);
    d.Field("bursts", &Particles::bursts);
    d.Field("shape", &Particles::shape);
    d.Field("radius", &Particles::radius);
    d.Field("angle", &Particles::angle);
    d.Field("box", &Particles::box);
    d.Field("lifetime", &Particles::lifetime);
    d.Field("speed", &Particles::speed);
    d.Field("size", &Particles::size);
    d.Field("rotation", &Particles::rotation);
    d.Field("spin", &Particles::spin);
    d.Field("startColor", &Particles::startColor);
    d.Field("palette", &Particles::palette);
    d.Field("gravity", &Particles::gravity);
    d.Field("drag", &Particles::drag);
    d.Field("flutter", &Particles::flutter);
    d.Field("sizeOverLife", &Particles::sizeOverLife);
    d.Field("colorOverLife", &Particles::colorOverLife);
    d.Field("facing", &Particles::facing);
    d.Field("fromGround", &Particles::fromGround);
    d.Field("stretch", &Particles::stretch);
    d.Field("tiles", &Particles::tiles);
    d.Field("animateTiles", &Particles::animateTiles);
    d.Method("Play", &Particles::Play);
    d.Method("Stop", &Particles::Stop);
}

void Particles::StepAll() {
    const float seconds = Time::Delta();
    // A stopped system is stepped until its last particles are gone. A paused one isn't, so its
    // clock stands still and its particles freeze.
    for (Particles* system : Roster<Particles>::All())
        if (!system->paused && (system->playing || !system->IsEmpty()))
            system->Step(seconds);
}

// Visits inactive objects as well, and returns false so that the search goes on to the end. The
// type must match exactly: a class derived from Particles is passed over.
template<class F>
void Particles::ForAllBelow(F&& change) {
    object->Search(Inactive::Include, [&](Component& component) {
        if (typeid(component) == typeid(Particles))
            change(static_cast<Particles&>(component));
        return false;
    });
}

void Particles::Play() {
    ForAllBelow([](Particles& system) { system.PlayAlone(); });
}

void Particles::Stop() {
    // Particles already born live out their lives. `paused` is cleared too, or they would stay
    // frozen.
    ForAllBelow([](Particles& system) { system.playing = system.paused = false; });
}

void Particles::Pause() {
    ForAllBelow([](Particles& system) { system.paused = true; });
}

void Particles::Clear() {
    ForAllBelow([](Particles& system) { system.ClearAlone(); });
}

void Particles::Emit(const Particle& particle, int count) {
    if (!IsActiveAndEnabled())
        return;
    // A seed other than 0 repeats the same particles each time, and all `count` of them draw from
    // one sequence. With 0 the system's own generator goes on.
    std::optional<Random> seeded;
    if (particle.seed != 0)
        seeded.emplace(particle.seed);
    for (int i = 0; i < count && HasRoom(); ++i)
        Bear(particle, seeded ? *seeded : random);
}

bool Particles::AnyAlive() const {
    // Counts systems that still emit as well as those with particles left, but skips inactive
    // ones.
    return object->Search(Inactive::Skip, [](const Component& component) {
        const auto* system = dynamic_cast<const Particles*>(&component);
        return system && (system->playing || !system->IsEmpty());
    });
}

int Particles::Count() const {
    // The size of `born` would be too high, since the dead stay in it until ForgetDead runs.
    return static_cast<int>(std::ranges::count_if(born, [this](const Born& each) { return each.Death() > clock; }));
}

Box Particles::Bounds() const {
    Box bounds;
    bool first = true;
    for (const Born& particle : born) {
        // A generous reach for the whole life, so the box needs no update as the particle flies.
        // Speed 3, lifetime 2 and gravity 1 give 6 + 2 = 8, plus flutter and size.
        const float flight = Length(particle.velocity) * particle.lifetime;
        const float fall = std::abs(gravity) * Square(particle.lifetime) / 2;
        const Box own = Box::Around(particle.position, Vec3::one * 2 * (flight + fall + flutter + particle.size));
        // The first box replaces the default one, which would otherwise pull the bounds towards
        // the origin.
        if (std::exchange(first, false))
            bounds = own;
        bounds.Include(own);
    }
    // World-space particles are already placed. Local ones, and the default box of an empty
    // system, still need the transform.
    return localSpace || born.empty() ? bounds.Transformed(transform->LocalToWorld()) : bounds;
}

void Particles::OnFieldsRead() {
    if (material)
        shared = {material};
}

void Particles::OnEnable() {
    Renderer::OnEnable();
    Roster<Particles>::Enter(this);
    // Has to come before PlayAlone, where prewarming may already draw from this generator.
    random = Random(Random::looks.Next());
    if (playOnEnable)
        PlayAlone();
}

void Particles::OnDisable() {
    Renderer::OnDisable();
    Roster<Particles>::Leave(this);
    playing = paused = false;
    ClearAlone();
}

void Particles::Collect(DrawList& list) {
    const ParticleQuads& quads = ParticleQuads::Of(*this, list.view);
    Triangles triangles = TrianglesOf(quads.vertices, quads.indices);
    // The quads are relative to the eye, so moving them by the eye's position puts them back into
    // the world.
    triangles.toWorld = Matrix::From(list.view.eye);
    triangles.decal = facing == Facing::Ground;
    list.Add(triangles);
}

Ref<Texture> Particles::OwnTexture() const {
    return shared.empty() || !shared[0] ? BuiltIn::SoftDot() : nullptr;
}

void Particles::PlayAlone() {
    paused = false;
    // Playing a system that already plays only ends a pause; its timeline isn't restarted.
    if (!IsActiveAndEnabled() || std::exchange(playing, true))
        return;
    played = 0;
    owed = 0;
    // Without a last position the first frame sees no movement, so there is no streak from where
    // the emitter stood before.
    lastPosition.reset();
    // Simulates one longest lifetime in advance, about 40 steps for 2 seconds, so a looping system
    // starts out full. `playing` is already true here, without which Step would emit nothing.
    if (prewarm && looping && IsEmpty())
        for (float warmed = 0; warmed < std::max(lifetime.x, lifetime.y); warmed += prewarmStep)
            Step(prewarmStep);
}

void Particles::ClearAlone() {
    born.clear();
    // No particle is left to wait for, so the last death is now.
    lastDeath = clock;
}

void Particles::Step(float seconds) {
    clock += seconds;
    // Clearing out the dead walks them all, so it waits until they are many, or in the way of the newborn.
    if (IsEmpty() || clock > firstDeath + std::max(lifetime.y, 0.5f))
        ForgetDead();
    if (playing && seconds > 0) {
        // Must run before EmitBursts, which advances `played`. A system that doesn't loop emits
        // only for what is left of its duration.
        EmitAtRate(looping ? seconds : std::min(seconds, duration - played), seconds);
        EmitBursts(seconds);
    }
}

void Particles::EmitAtRate(float emittingSeconds, float frameSeconds) {
    if (rate <= 0)
        return;
    const Vec3 position = transform->Position();
    // World-space particles stay behind as the emitter moves, so its velocity is needed to place
    // them along the path. Local ones move with it and need no shift.
    Vec3 velocity = localSpace ? Vec3{} : (position - lastPosition.value_or(position)) / frameSeconds;
    if (Length(velocity) > fastestEmitter)
        velocity = {};
    lastPosition = position;

    // Each is born at its own moment and place within the frame, else a fast emitter would leave clumps.
    for (owed += rate * emittingSeconds; owed >= 1 && HasRoom(); --owed) {
        // At a rate of 10, a frame of 0.25 seconds owes 2.5. The first is born 0.15 seconds ago,
        // the second 0.05, and 0.5 carries over.
        const float age = (owed - 1) / rate;
        Bear({}, random, age, velocity * -age);
    }
    // Drops whole particles that found no room, else they would all burst out once there is space.
    owed -= Floor(owed);
}

void Particles::EmitBursts(float seconds) {
    const float from = std::exchange(played, played + seconds);
    for (const Burst& burst : bursts) {
        // Catches bursts early in the next round when a step runs past the end. With a duration of
        // 5, a step from 4.9 to 5.1 fires the burst at 0, and the next step starts at 0.1 and
        // doesn't repeat it. One step fires a burst at most once.
        const bool dueAgain = looping && burst.at + duration < played;
        if ((burst.at >= from && burst.at < played) || dueAgain)
            Emit(burst.count);
    }
    if (played < duration)
        return;
    // The end of the duration: a looping system keeps the overshoot as its new time, others stop
    // emitting. A duration of 0 would have nothing to repeat within, so it restarts at 0.
    playing = looping;
    played = duration > 0 ? Repeat(played, duration) : 0;
}

bool Particles::HasRoom() {
    // When full, walks the list only if at least one particle has died by now; otherwise clearing
    // would free nothing.
    if (std::ssize(born) >= std::min(limit, mostParticles) && clock >= firstDeath)
        ForgetDead();
    return std::ssize(born) < std::min(limit, mostParticles);
}

void Particles::Bear(const Particle& given, Random& chance, float age, Vec3 shift) {
    Line start = PickStart(chance);
    // PickStart gives directions of length 1, so this makes them velocities.
    start.direction *= Pick(chance, speed);
    float scale = 1;
    if (!localSpace) {
        const Matrix& toWorld = transform->LocalToWorld();
        start = {toWorld.Direction(start.origin), toWorld.Direction(start.direction)};
        shift += toWorld.Position();
        // A size given by the caller is used as it is, while a picked one grows with the emitter.
        // ParticleQuads scales local particles when drawing.
        scale = given.size ? 1 : Length(toWorld.columns[0].XYZ());
    }

    Color color = given.color.value_or(startColor);
    // A palette entry is tinted by startColor, but a colour from the caller is left alone.
    if (!given.color && !palette.empty())
        color = color * palette[chance.Int(0, static_cast<int>(palette.size()))];
    // Reserved once, at the first birth, so a system that never emits takes no memory. The limit
    // is clamped to stay between 1 and mostParticles.
    if (born.capacity() == 0)
        born.reserve(Clamp(limit, 1, mostParticles));
    // Fields are set in this order, so the draws from `chance` are too. A value from the caller
    // skips its draw and shifts those after it. Setting the time back by `age` makes the particle
    // as old as if it had been born within the frame.
    born.push_back({.time = clock - age,
                    .position = given.position.value_or(shift) + start.origin,
                    .velocity = given.velocity.value_or(start.direction),
                    .lifetime = given.lifetime ? *given.lifetime : Pick(chance, lifetime),
                    .size = given.size ? *given.size : Pick(chance, size) * scale,
                    .rotation = given.rotation ? *given.rotation : Pick(chance, rotation),
                    .spin = given.spin ? *given.spin : Pick(chance, spin),
                    .color = color,
                    .seed = chance.Next()});

    const double death = born.back().Death();
    // With only this one in the list, the old `firstDeath` belongs to particles already gone and
    // must not count.
    firstDeath = born.size() == 1 ? death : std::min(firstDeath, death);
    lastDeath = std::max(lastDeath, death);
}

Line Particles::PickStart(Random& chance) const {
    switch (shape) {
    case Shape::Point:
        return {{}, Vec3::forward};
    case Shape::Sphere: {
        const Vec3 point = chance.InSphere();
        return {point * radius, Normalise(point)};
    }
    case Shape::Cone: {
        // One point serves for both place and tilt, so particles spread outwards: at angle 30, a
        // point halfway to the rim tilts by 15 degrees and one at the centre flies straight ahead.
        const Vec2 point = chance.InCircle();
        const float tilt = angle * degreesToRadians * Length(point);
        const Vec2 aside = Normalise(point) * std::sin(tilt);
        return {{point.x * radius, point.y * radius, 0}, {aside.x, aside.y, std::cos(tilt)}};
    }
    case Shape::Box:
        return {Scale(box, {chance.Float(-0.5f, 0.5f), chance.Float(-0.5f, 0.5f), chance.Float(-0.5f, 0.5f)}),
                Vec3::forward};
    case Shape::Ring: {
        // Normalising moves the point from within the circle onto its rim.
        const Vec2 point = Normalise(chance.InCircle());
        return {Vec3{point.x, point.y, 0} * radius, {point.x, point.y, 0}};
    }
    }
    return {};
}

void Particles::ForgetDead() {
    std::erase_if(born, [this](const Born& particle) { return particle.Death() <= clock; });
    // `lastDeath` is no earlier than any death in the list, so it is a valid start for the search
    // for the smallest, and the result when none are left.
    firstDeath = lastDeath;
    for (const Born& particle : born)
        firstDeath = std::min(firstDeath, particle.Death());
}

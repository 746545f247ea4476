/*
 * Turns a system's living particles into textured rectangles for one view. Of prepares the shared
 * result and calls Add for each living particle; Add computes its flight, size, colour and axes
 * from its age alone, so nothing is carried over between frames. Positions are relative to the eye
 * but keep the world's directions, unless a step works in the system's local space first. Results
 * live in one static object that the next call overwrites.
 */
#include "engine/render/ParticleQuads.h"

#include "engine/scene/Transform.h"

namespace {

/// One of four numbers from 0 to 1 that a particle's seed holds.
float Share(std::uint32_t seed, int index) {
    // Index 0 is the lowest byte and 3 the highest. A seed of 0xFF80 gives 128 / 255, about 0.5,
    // for index 0 and 1 for index 1.
    return static_cast<float>(seed >> (8 * index) & 255) / 255;
}

/// The ground would cut a straight line into dust that rises from it. So corners below `floor` slide towards the eye,
/// which leaves them where they are in the picture.
void KeepAbove(std::span<ColorVertex> corners, float floor) {
    // With the floor at -1, a corner at -1.25 is scaled by 0.8 and lands on it. One at -2 would
    // need 0.5 but gets 0.65, so it stays below, at -1.3. A floor at or above the eye can't be
    // reached by moving towards the eye, so nothing moves then.
    constexpr float nearestShare = 0.65f;
    for (ColorVertex& corner : corners)
        if (floor < 0 && corner.position.y < floor)
            corner.position *= std::max(floor / corner.position.y, nearestShare);
}

} // namespace

const ParticleQuads& ParticleQuads::Of(const Particles& system, const View& view) {
    static ParticleQuads quads;
    quads.vertices.clear();
    quads.indices.clear();
    quads.system = &system;
    quads.view = &view;
    quads.toEye = Matrix::From(-view.eye);
    quads.pull = Vec3::down * system.gravity;
    quads.scale = 1;
    // Local particles fly in the system's own space. Gravity is therefore turned into that space,
    // and the finished position is brought out by `toEye`.
    if (system.localSpace) {
        quads.toEye = quads.toEye * system.transform->LocalToWorld();
        quads.pull = system.transform->DirectionToLocal(quads.pull);
        quads.scale = Length(quads.toEye.columns[0].XYZ());
    }

    // `born` may still hold dead particles, since Particles clears them out late.
    for (const Particles::Born& particle : system.born)
        if (particle.Death() > system.clock)
            quads.Add(particle, static_cast<float>(system.clock - particle.time));
    return quads;
}

void ParticleQuads::Add(const Particles::Born& particle, float age) {
    const float life = age / particle.lifetime;
    const float size = particle.size * scale * (system->sizeOverLife.keys.empty() ? 1 : system->sizeOverLife.At(life));
    const Line flight = Flight(particle, age);
    Color color = particle.color * system->colorOverLife.At(life);
    color.a *= NearFade(flight.origin, size);
    // Leaves before any vertex is added, so invisible particles cost neither geometry nor the work
    // below.
    if (color.a < 0.004f || size <= 0)
        return;

    const Axes axes = AxesOf(particle, age, flight, size);
    if (system->facing == Particles::Facing::Tumbling) {
        // The shade runs from 0.7, when the normal is at right angles to z, to 1 when it lies
        // along z; both sides count the same.
        const float shade = 0.7f + 0.3f * std::abs(Normalise(Cross(axes.right, axes.up)).z);
        color = color * Color{shade, shade, shade};
    }
    const Color32 packed = color;
    const Rect tile = TileOf(particle, life);
    const auto first = static_cast<std::uint32_t>(vertices.size());
    // Corners run lower left, upper left, upper right, lower right, and the two triangles share
    // the diagonal between the first and the third.
    vertices.push_back({flight.origin - axes.right - axes.up, packed, tile.Min()});
    vertices.push_back({flight.origin - axes.right + axes.up, packed, {tile.x, tile.Max().y}});
    vertices.push_back({flight.origin + axes.right + axes.up, packed, tile.Max()});
    vertices.push_back({flight.origin + axes.right - axes.up, packed, {tile.Max().x, tile.y}});
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    // The floor is the height of the birthplace, or of the centre if it has sunk lower. Without
    // perspective, sliding towards the eye would move corners in the picture.
    if (system->fromGround && view->perspective)
        KeepAbove(std::span(vertices).last(4), std::min(toEye.Point(particle.position).y, flight.origin.y));
}

Line ParticleQuads::Flight(const Particles::Born& particle, float age) const {
    Line flight{particle.position + particle.velocity * age + pull * (age * age / 2), particle.velocity + pull * age};
    if (const float drag = system->drag; drag > 0.01f) {
        // The exact solution for drag proportional to speed, so frame rate doesn't matter. A pull
        // of 10 with a drag of 2 settles at a speed of 5, and the excess over it fades with
        // exp(-drag * age). The threshold above avoids dividing by almost zero.
        const Vec3 finalVelocity = pull / drag;
        const Vec3 excess = particle.velocity - finalVelocity;
        const float left = std::exp(-drag * age);
        flight = {particle.position + finalVelocity * age + excess * ((1 - left) / drag),
                  finalVelocity + excess * left};
    }
    if (system->flutter > 0) {
        const auto sway = [&](int axis) {
            const float phase = 2 * pi * Share(particle.seed, axis);
            // Subtracting the sine of the phase makes the sway start at 0, so a particle is born
            // in its place. Two sines differ by at most 2, so halving `flutter` below keeps the
            // shift within it on each axis.
            return std::sin(phase + age * (2.5f + 2 * Share(particle.seed, axis + 1))) - std::sin(phase);
        };
        flight.origin += Vec3{sway(0), sway(1) / 2, sway(2)} * (system->flutter / 2);
    }
    return {toEye.Point(flight.origin), toEye.Direction(flight.direction)};
}

ParticleQuads::Axes ParticleQuads::AxesOf(const Particles::Born& particle, float age, const Line& flight,
                                          float size) const {
    // Positive degrees turn clockwise: at 90, the right axis points down and the upper one to the
    // right.
    const float degrees = particle.rotation + particle.spin * age;
    const auto turned = [&](Vec3 right, Vec3 up) {
        const float sine = std::sin(degrees * degreesToRadians) * size / 2;
        const float cosine = std::cos(degrees * degreesToRadians) * size / 2;
        return Axes{right * cosine - up * sine, up * cosine + right * sine};
    };

    switch (system->facing) {
    case Particles::Facing::Camera:
        break;
    case Particles::Facing::Ground:
        return turned(Vec3::right, Vec3::forward);
    case Particles::Facing::Tumbling: {
        // The seed gives each its own starting pose, and the unequal factors keep the two turns
        // out of step.
        const Quat turn = Quat::FromEuler(360 * Share(particle.seed, 0) + degrees * 1.3f,
                                          360 * Share(particle.seed, 1) + degrees * 0.7f, 0);
        return turned(turn * Vec3::right, turn * Vec3::up);
    }
    case Particles::Facing::Velocity: {
        // Only the flight across the picture counts: one that comes straight at the camera stays round.
        const Vec3 sight = view->perspective ? Normalise(flight.origin) : view->forward;
        const Vec3 across = ProjectOnPlane(flight.direction, sight);
        if (const Vec3 along = Normalise(across); along != Vec3::zero)
            return {Cross(along, sight) * (size / 2), (along * size + across * system->stretch) / 2};
        break;
    }
    }
    return turned(view->right, view->up);
}

/// One that would fill the picture hides the race, and costs more than all the others together. What lies on the
/// ground hides nothing, and a shock wave must be able to pass under the camera.
float ParticleQuads::NearFade(Vec3 position, float size) const {
    if (!view->perspective || system->facing == Particles::Facing::Ground)
        return 1;
    // Depth is measured in sizes: a particle of size 2 begins to fade at a depth of 4 and is gone
    // at 1.8.
    return InverseLerp(0.9f, 2.0f, Dot(position, view->forward) / size);
}

Rect ParticleQuads::TileOf(const Particles::Born& particle, float life) const {
    const int columns = std::max(system->tiles[0], 1), rows = std::max(system->tiles[1], 1);
    const int count = columns * rows;
    // A share of exactly 1 would land one past the last tile, hence the limit. With 4 by 2 tiles
    // and a life of 0.7 the index is 5: column 1 of the second row from the top, which starts at x
    // 0.25, y 0.
    const int index =
        std::min(static_cast<int>((system->animateTiles ? life : Share(particle.seed, 3)) * count), count - 1);
    const Vec2 size{1.0f / columns, 1.0f / rows};
    const int column = index % columns, rowFromTop = index / columns;
    return {column * size.x, 1 - (rowFromTop + 1) * size.y, size.x, size.y};
}

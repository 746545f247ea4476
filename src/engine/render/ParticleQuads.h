#pragma once

#include "engine/render/Particles.h"

/// The rectangles that show a system's particles to one camera, relative to its eye.
class ParticleQuads {
public:
    std::vector<ColorVertex> vertices;
    std::vector<std::uint32_t> indices;

    /// They hold until the next call.
    static const ParticleQuads& Of(const Particles& system, const View& view);

private:
    /// From a rectangle's centre to the middles of its right and upper sides.
    struct Axes {
        Vec3 right, up;
    };

    void Add(const Particles::Born& particle, float age);
    /// Where it is, and its velocity.
    Line Flight(const Particles::Born& particle, float age) const;
    Axes AxesOf(const Particles::Born& particle, float age, const Line& flight, float size) const;
    float NearFade(Vec3 position, float size) const;
    Rect TileOf(const Particles::Born& particle, float life) const;

    const Particles* system = nullptr;
    const View* view = nullptr;
    Matrix toEye;
    Vec3 pull;
    float scale = 1;
};

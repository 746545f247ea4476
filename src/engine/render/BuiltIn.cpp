/*
 * Makes fallback materials, textures and a sky mesh on demand and holds them in one shared `kept`.
 * A getter fills its own slot if that is empty and returns a reference to it. `Forget` empties all
 * slots at once, and the next request makes the thing anew.
 */
#include "engine/render/BuiltIn.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace {

struct Kept {
    Ref<Material> standard, flat, sky, smoothing;
    Ref<Texture> white, softDot;
    Ref<Mesh> skyDome;
} kept;

// If the shader isn't found the slot stays empty: the caller gets an empty reference and the next
// call looks again.
const Ref<Material>& KeepMaterial(Ref<Material>& place, std::string_view shaderName) {
    if (!place)
        if (const Ref<Shader> shader = Shader::Find(shaderName))
            place = Material::Create(shader);
    return place;
}

Ref<Texture> MakeSoftDot() {
    constexpr int side = 32;
    std::vector<Color32> pixels;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // Maps pixel centres to the range from -1 to 1: column 0 gives 0.5 * 2 / 32 - 1, about
            // -0.97. Alpha falls to nothing at distance 1, which leaves the corners transparent.
            const Vec2 place = Vec2{x + 0.5f, y + 0.5f} * 2 / side - Vec2::one;
            pixels.emplace_back(Color::white.WithAlpha(SmoothStep(1, 0, Length(place))));
        }
    }
    return Texture::Create(side, side, pixels);
}

Ref<Mesh> MakeSkyDome() {
    constexpr std::uint32_t sides = 24;
    // Closest together at the horizon, where the colour changes fastest.
    constexpr std::array<float, 14> heights{-90, -25, -6, 0, 3, 6.5f, 11, 16, 22, 30, 40, 53, 70, 90};

    Ref<Mesh> dome = MakeLinked<Mesh>();
    std::vector<Vec2>& uvs = dome->uvs[0].emplace();
    std::vector<std::uint32_t>& indices = dome->triangles.emplace_back();
    for (const float height : heights) {
        // A ring has 25 vertices: the last repeats the first's position with u at 1 instead of 0,
        // or the texture would run backwards across the last side.
        for (std::uint32_t side = 0; side <= sides; ++side) {
            const auto here = static_cast<std::uint32_t>(uvs.size());
            // Wraps below zero on the lowest ring, where it isn't used. With `here` at 26 it is 1,
            // and the quad joins 0, 25, 26 and 1.
            const std::uint32_t below = here - sides - 1;
            if (side > 0 && here > sides)
                indices.insert(indices.end(), {below - 1, here - 1, here, below - 1, here, below});
            uvs.push_back({static_cast<float>(side) / sides, height / 90});
            dome->positions.push_back(Quat::FromEuler(-height, side % sides * 360.0f / sides, 0) * Vec3::forward);
        }
    }
    dome->RecalculateBounds();
    return dome;
}

} // namespace

const Ref<Material>& BuiltIn::Standard() {
    return KeepMaterial(kept.standard, "Standard");
}

const Ref<Material>& BuiltIn::Flat() {
    return KeepMaterial(kept.flat, "Particle");
}

const Ref<Material>& BuiltIn::Sky() {
    return KeepMaterial(kept.sky, "Sky");
}

const Ref<Material>& BuiltIn::Smoothing() {
    return KeepMaterial(kept.smoothing, "Smoothing");
}

const Ref<Texture>& BuiltIn::White() {
    if (!kept.white)
        kept.white = Texture::Create(1, 1, std::array{Color32{}});
    return kept.white;
}

const Ref<Texture>& BuiltIn::SoftDot() {
    if (!kept.softDot)
        kept.softDot = MakeSoftDot();
    return kept.softDot;
}

const Ref<Mesh>& BuiltIn::SkyDome() {
    if (!kept.skyDome)
        kept.skyDome = MakeSkyDome();
    return kept.skyDome;
}

void BuiltIn::Forget() {
    kept = {};
}

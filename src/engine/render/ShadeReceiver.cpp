/*
 * Dims the renderers of a moving object where the baked light on the ground beneath it is dark. At
 * the start it gathers the meshes that have a readable light map. Late in each frame it drops a
 * plumb line through the object, finds the highest triangle that this meets, reads the light map
 * there and compares the colour with the current sky and sun. The result is a share of sun that
 * fades over time and is written to the renderers found by searching the object.
 */
#include "engine/render/ShadeReceiver.h"

#include "engine/describe/Description.h"
#include "engine/program/Program.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Light.h"
#include "engine/render/MeshPieces.h"
#include "engine/render/Picture.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"

namespace {

// The ground is looked for between these heights, in metres from the object.
constexpr float highestGround = 1;
constexpr float lowestGround = -3;
/// Ground with this share of the sun counts as sunlit: slopes and painted stains are darker, but no shadows.
constexpr float sunlitShare = 0.6f;

// The `Atmosphere`'s map goes before the material's own. Null if there is neither, also for a
// sub-mesh that has no material.
const Texture* LightMapOf(const MeshRenderer& renderer, std::size_t subMesh) {
    if (const Texture* own = Atmosphere::LightMap(renderer.lightMap))
        return own;
    const bool hasMaterial = subMesh < renderer.shared.size() && renderer.shared[subMesh];
    return hasMaterial ? renderer.shared[subMesh]->Get<Ref<Texture>>("_LightMap").Get() : nullptr;
}

// The map is read here on the processor, so it needs pixels in memory as well as a second set of
// uvs. One such sub-mesh is enough.
bool IsLightMapped(const MeshRenderer& renderer) {
    if (!renderer.mesh || !renderer.mesh->uvs[1])
        return false;
    for (std::size_t subMesh = 0; subMesh < renderer.mesh->triangles.size(); ++subMesh)
        if (const Texture* lightMap = LightMapOf(renderer, subMesh); lightMap && !lightMap->Source().pixels.empty())
            return true;
    return false;
}

/// The shares of the corners in the triangle's point straight above or below the origin. Empty if there is none, or
/// if the triangle doesn't face up.
std::optional<Vec3> WeightsAtOrigin(Vec3 a, Vec3 b, Vec3 c) {
    // Seen from above, these are twice the areas that the origin spans with each edge. For corners
    // (-1, 0, -1), (-1, 0, 3) and (3, 0, -1) they are 8, 4 and 4, so the shares are 0.5, 0.25 and
    // 0.25. A negative one means that the origin lies outside; a whole of 0 is a vertical triangle
    // and would divide by zero.
    const Vec3 areas{Cross(b, c).y, Cross(c, a).y, Cross(a, b).y};
    const float whole = areas.x + areas.y + areas.z;
    if (whole <= 0 || std::min({areas.x, areas.y, areas.z}) < 0)
        return {};
    return areas / whole;
}

Color LightAt(const Picture& lightMap, Vec2 uv, Vec4 place) {
    // A share of exactly 1 would land one past the end: with 256 pixels it gives 256, which is cut
    // to 255.
    const auto pixel = [](float share, int side) {
        return std::min(static_cast<int>(Clamp01(share) * side), side - 1);
    };
    const Color stored =
        lightMap.At(pixel(uv.x * place.x + place.z, lightMap.width), pixel(uv.y * place.y + place.w, lightMap.height));
    // The map holds half the light, so a stored 0.5 means 1.
    return stored * 2;
}

/// By red, in which sun and sky differ most.
float SunIn(Color light) {
    // With a sky of 0.3 and a sun of 1, the range is 0.3 to 0.9, and a light of 0.6 counts as half
    // the sun.
    const float shade = Atmosphere::Current().skyLight.r;
    return InverseLerp(shade, shade + Light::Current().light.r * sunlitShare, light.r);
}

} // namespace

void ShadeReceiver::Describe(Description<ShadeReceiver>& d) {
    d.Field("leastSun", &ShadeReceiver::leastSun);
    d.Field("fadeSeconds", &ShadeReceiver::fadeSeconds);
}

// In an undrawn run the list stays empty, which also ends `OnLateFrame` at once.
void ShadeReceiver::OnStart() {
    if (!Program::IsDrawn())
        return;
    grounds = Scenes::FindAll<MeshRenderer>();
    std::erase_if(grounds, [](const Ref<MeshRenderer>& renderer) { return !IsLightMapped(*renderer); });
}

void ShadeReceiver::OnLateFrame() {
    if (grounds.empty())
        return;
    const std::optional<Color> light = LightOnGround();
    // Without ground the object stands in full sun.
    const float wanted = light ? Lerp(leastSun, 1.0f, SunIn(*light)) : 1;
    if (wanted == sunShare)
        return;
    // With 0.15 seconds and a frame of 0.015, the share moves by at most 0.1. Zero seconds would
    // divide by zero, so it then jumps.
    sunShare = fadeSeconds > 0 ? MoveTowards(sunShare, wanted, Time::Delta() / fadeSeconds) : wanted;
    object->Search(Inactive::Include, [this](Component& component) {
        if (auto* renderer = dynamic_cast<Renderer*>(&component))
            renderer->sunShare = sunShare;
        return false;
    });
}

std::optional<Color> ShadeReceiver::LightOnGround() const {
    const Vec3 position = transform->Position();
    const Box plumbLine{position + Vec3::up * lowestGround, position + Vec3::up * highestGround};
    std::optional<Color> light;
    // This rises with each hit, so the highest ground wins in whatever order the triangles come:
    // of floors at -2 and 0 it is the one at 0, while a roof at 2.5 is too high to count.
    float heightFound = lowestGround;
    for (const Ref<MeshRenderer>& ground : grounds) {
        if (!ground || !ground->IsActiveAndEnabled() || !ground->Bounds().Meets(plumbLine))
            continue;
        const Mesh& mesh = *ground->mesh;
        const Matrix toWorld = ground->transform->LocalToWorld();
        const auto tryTriangle = [&](std::size_t subMesh, MeshPieces::Corners corners) {
            // Mirroring turns the corners' order round, and `WeightsAtOrigin` would take ground
            // for a ceiling.
            if (toWorld.IsMirroring())
                std::swap(corners[1], corners[2]);
            // Relative to the object, since `WeightsAtOrigin` tests against the origin.
            const auto at = [&](int corner) { return toWorld.Point(mesh.positions[corners[corner]]) - position; };
            const std::optional<Vec3> weights = WeightsAtOrigin(at(0), at(1), at(2));
            const Texture* lightMap = weights ? LightMapOf(*ground, subMesh) : nullptr;
            if (!lightMap)
                return;
            const auto between = [&](auto of) { return of(0) * weights->x + of(1) * weights->y + of(2) * weights->z; };
            if (const float height = between(at).y; height > heightFound && height <= highestGround) {
                heightFound = height;
                const Vec2 uv = between([&](int corner) { return mesh.uvs[1]->at(corners[corner]); });
                light = LightAt(lightMap->Source(), uv, ground->lightMapPlace);
            }
        };
        // The search runs in the mesh's own space, so the line is brought there; the exact test is
        // left to `tryTriangle`.
        mesh.Pieces().VisitNear(plumbLine.Transformed(ground->transform->WorldToLocal()), mesh.positions, tryTriangle);
    }
    return light;
}

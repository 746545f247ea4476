#include "support/CrowdedRing.h"

#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/render/Mesh.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/Raycast.h"
#include "kart/track/TriangleQuadtree.h"
#include "race/core/SceneReferences.h"

namespace {

constexpr float radius = 150;
constexpr float halfWidth = 12;
constexpr int slices = 1250;

/// The ring is driven clockwise; `outwards` counts from its centre line.
Vec3 RingPoint(float degrees, float outwards, float above = 0) {
    const float height = 2 * std::sin(5 * degrees * degreesToRadians);
    return AngleAxis(degrees, Vec3::up) * Vec3{-(radius + outwards), height + above, 0};
}

/// A band round the ring between the points of a cross-section (x: outwards, y: above).
Ref<Mesh> Band(Vec2 from, Vec2 to, std::uint32_t strips) {
    const Ref<Mesh> mesh = Assets::Make<Mesh>();
    std::vector<std::uint32_t>& indices = mesh->triangles.emplace_back();
    for (std::uint32_t slice = 0; slice < slices; ++slice) {
        for (std::uint32_t strip = 0; strip <= strips; ++strip) {
            const Vec2 place = Lerp(from, to, static_cast<float>(strip) / static_cast<float>(strips));
            mesh->positions.push_back(RingPoint(360.0f * static_cast<float>(slice) / slices, place.x, place.y));
            const std::uint32_t here = slice * (strips + 1) + strip;
            const std::uint32_t ahead = (slice + 1) % slices * (strips + 1) + strip;
            if (strip < strips)
                indices.insert(indices.end(), {here, ahead, here + 1, here + 1, ahead, ahead + 1});
        }
    }
    return mesh;
}

Ref<SceneObject> AddCollider(std::string_view layer, const Ref<Mesh>& mesh) {
    const Ref<SceneObject> object = SceneObject::CreateEmpty("Ring");
    object->SetLayer(Layer::Named(layer));
    object->Add<MeshCollider>()->SetMesh(mesh);
    return object;
}

Ref<TextAsset> AddRoad() {
    using namespace OptimizedRaycast;
    const Ref<Mesh> mesh = Band({halfWidth + 1, 0}, {-halfWidth - 1, 0}, 20);
    const Ref<MeshColliderGUID> marker = AddCollider("ground", mesh)->Add<MeshColliderGUID>();
    marker->collisionMesh = mesh;
    const Ref<TextAsset> tree = Assets::Make<TextAsset>();
    tree->bytes = BuildCollisionTree(GatherTriangles({marker})).value().Write();
    return Raycast::InitRaycast(tree) ? tree : nullptr;
}

} // namespace

CrowdedRing::CrowdedRing() {
    ground.references->collisionTree = AddRoad();
    AddCollider("wall", Band({halfWidth, 4}, {halfWidth, -1}, 1));
    AddCollider("wall", Band({-halfWidth, -1}, {-halfWidth, 4}, 1));
    std::vector<Vec3> centreLine;
    for (float degrees = 0; degrees < 360; degrees += 5)
        centreLine.push_back(RingPoint(degrees, 0));
    ground.SetTrack(std::move(centreLine), true);

    for (int index = 0; index < kartCount; ++index) {
        const auto degrees = static_cast<float>(index);
        karts.push_back(ProvingGround::AddRival(RingPoint(degrees, index % 2 ? 4 : -4, 0.1f), degrees));
        karts.back().Launch(20);
    }
}

void CrowdedRing::Steer() {
    ++step;
    float phase = static_cast<float>(step) * 0.03f;
    for (const TestKart& kart : karts) {
        const Vec3 position = kart.Position();
        const float degrees = std::atan2(position.z, -position.x) * radiansToDegrees;
        const Vec3 aim = RingPoint(degrees + 9, 8 * std::sin(phase += 2));
        const float error = SignedAngle(kart.physics->transformForward.WithY(0), (aim - position).WithY(0), Vec3::up);
        kart.settings->SteerInput = Clamp(error / 10, -1.0f, 1.0f);
        if (error > 3 && kart.drift->CanStartDrift())
            kart.drift->ForceStartDrift(-1);
        else if (error < -3 && kart.drift->IsDrifting())
            kart.drift->ManualEndDrift();
    }
}

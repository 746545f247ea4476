/*
 * Checks the tracks that are shipped, each as a bare layout without a race. SetUp creates the
 * layout, and the tests then query the collision tree that is in place, without loading one
 * themselves. They compare it with a fresh build and with a brute-force search, and walk along the
 * splines to see that there is road, ground and wall where a kart needs it.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Random.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/RespawnPreventionAreas.h"
#include "kart/physics/SurfaceData.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/Raycast.h"
#include "kart/track/SplineSampler.h"
#include "kart/track/TriangleQuadtree.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "support/GameTest.h"

using namespace OptimizedRaycast;

namespace {

/// How far along the segment the nearest of all triangles is entered, by a method that shares nothing with the tree's.
std::optional<float> NearestByBruteForce(Vec3 start, Vec3 end) {
    const Vec3 along = end - start;
    std::optional<float> nearest;
    for (const Triangle& triangle : Raycast::Triangles()) {
        const Vec3 a = triangle.a - start, b = triangle.b - start, c = triangle.c - start;
        // The three products share a sign if the line passes through the triangle, and none being
        // positive means from its front. They add up to Dot(along, normal), so whatever gets past
        // here doesn't come from behind.
        if (Dot(along, Cross(a, b)) > 0 || Dot(along, Cross(b, c)) > 0 || Dot(along, Cross(c, a)) > 0)
            continue;
        const Vec3 normal = Cross(b - a, c - a);
        const float t = Dot(a, normal) / Dot(along, normal);
        // Start included and end left out, as in the tree's query. A segment within the plane
        // divides by zero, and the infinity or NaN fails this test too.
        if (t >= 0 && t < 1)
            nearest = std::min(nearest.value_or(infinity), t * Length(along));
    }
    return nearest;
}

/// The ground and the layout of a track that is shipped, without a race on it.
class ShippedTrack : public GameTest, public testing::WithParamInterface<std::string> {
protected:
    // A failed assertion here keeps the test's body from running, so the tests can use
    // `references` without asking.
    void SetUp() override {
        const Ref<SceneObject> layout = Assets::Load<SceneObject>("Tracks/" + GetParam() + "/Layout");
        ASSERT_TRUE(layout);
        references = SceneObject::Create(layout)->InChildren<SceneReferences>();
        ASSERT_TRUE(references->collisionTree);
        lap = references->defaultSplineSampler;
    }

    // The lap comes first, followed by the sampler of each shortcut.
    std::vector<Ref<SplineSampler>> Roads() const {
        std::vector<Ref<SplineSampler>> roads{lap};
        for (const Ref<ShortcutDef>& shortcut : references->shortcuts)
            roads.push_back(shortcut->sampler);
        return roads;
    }

    Ref<SceneReferences> references;
    Ref<SplineSampler> lap;
};

} // namespace

TEST_P(ShippedTrack, StoredTreeIsTheOneThatItsGroundGives) {
    const auto built = BuildCollisionTree(GatherTriangles(Scenes::FindAll<MeshColliderGUID>()));
    // Comparing inside EXPECT_TRUE keeps a mismatch from printing the whole tree.
    EXPECT_TRUE(built == Raycast::Container());
    EXPECT_TRUE(built->Write() == references->collisionTree->bytes);
}

TEST_P(ShippedTrack, ProbesAgreeWithBruteForce) {
    // The fixed seed makes a failure repeatable.
    Random random(5);
    RaycastHit hit;
    int hits = 0;
    for (const Ref<SplineSampler>& road : Roads()) {
        for (const MySplineResult& sample : road->Samples()) {
            // The second probe is near the first, so that it often meets the hint.
            Vec3 wheel = sample.GetPosition() + sample.GetRight() * random.Float(-16, 16);
            for (int probe = 0; probe < 2; ++probe) {
                wheel += random.InSphere() * 0.4f;
                // A unit vector near to straight up. The segment runs from one reach above the
                // wheel to one below and is 2 m long.
                const Vec3 reach = Normalise(Vec3::up + random.InSphere() * 0.3f);
                const std::optional<float> expected = NearestByBruteForce(wheel + reach, wheel - reach);
                ASSERT_EQ(Raycast::DoRaycast(wheel + reach, wheel - reach, hit), expected.has_value())
                    << sample.GetPercent();
                if (expected) {
                    ASSERT_NEAR(hit.distance, *expected, 0.002f) << sample.GetPercent();
                    ++hits;
                }
            }
        }
    }
    // Without this the test would also pass if both methods never hit anything.
    EXPECT_GT(hits, lap->SampleCount());
}

TEST_P(ShippedTrack, AKartIsOnlyEverPutBackOnRoad) {
    const Ref<RespawnPreventionAreas> noRespawn = references->Get<RespawnPreventionAreas>();
    for (const MySplineResult& sample : lap->Samples()) {
        float instead = 0;
        // Where a respawn is forbidden, CanSpawn puts the allowed place into `instead`. The
        // condition is evaluated before either branch, so Evaluate sees the new value.
        const Vec3 place =
            (noRespawn->CanSpawn(sample.GetPercent(), instead) ? sample : lap->Evaluate(instead)).GetPosition();
        RaycastHit hit;
        // Starts 5 m up, so ground hanging over the road would be hit first and fail the height
        // check below.
        ASSERT_TRUE(Raycast::DoRaycast(place + Vec3::up * 5, place + Vec3::down, hit)) << sample.GetPercent();
        ASSERT_NEAR(hit.point.y, place.y, 0.15f) << sample.GetPercent();
        ASSERT_TRUE(hit.triangle->surfaceData->isRoad) << sample.GetPercent();
    }
}

TEST_P(ShippedTrack, ThereIsGroundUpToTheWallsAndNoWayThroughThem) {
    const Ref<RespawnPreventionAreas> noRespawn = references->Get<RespawnPreventionAreas>();
    constexpr float sight = 80;
    const LayerMask walls = Layer::Named("wall");
    for (const Ref<SplineSampler>& road : Roads()) {
        for (const MySplineResult& sample : road->Samples()) {
            float instead = 0;
            // The prevention areas are asked with a percentage of the lap, so a shortcut's own
            // percentages must not be passed to them.
            const bool mayHaveGap = road == lap && !noRespawn->CanSpawn(sample.GetPercent(), instead);
            // How much higher the road's right edge is than its middle. With a right vector that
            // rises by 0.1 and a size of 20 it is 1, so the ray to the right starts at 2.5 instead
            // of 1.5 and clears the edge; to the left it stays at 1.5.
            const float banking = sample.GetRight().y * sample.GetSize() / 2;
            for (const float side : {-1.0f, 1.0f}) {
                const Vec3 from = sample.GetPosition() + Vec3::up * (1.5f + std::max(side * banking, 0.0f));
                const Vec3 across = Normalise(sample.GetRight().WithY(0)) * side;
                // Where roads meet there may be no wall in sight, but then there is ground all the way.
                const std::optional<Hit> wall = Physics::Ray(from, across, sight, walls);
                const float reach = wall ? wall->distance : sight;
                // A stretch without respawn may lack ground, so there a wall has to be found.
                ASSERT_TRUE(wall || !mayHaveGap) << sample.GetPercent();
                // A wall may not stand in the road, apart from 0.2 m at its edge.
                ASSERT_GT(reach, sample.GetSize() / 2 - 0.2f) << sample.GetPercent();
                // Walks inwards from just before the wall in steps of 0.7 m. Stretches that may
                // have a gap are left out.
                for (float out = reach - 0.05f; out > 0 && !mayHaveGap; out -= 0.7f) {
                    const Vec3 over = from + across * out;
                    RaycastHit hit;
                    // The added banking makes the probe long enough for the side where the road
                    // falls away.
                    ASSERT_TRUE(Raycast::DoRaycast(over, over + Vec3::down * (4 + std::abs(banking)), hit))
                        << over.x << ", " << over.z;
                }
            }
        }
    }
}

// Each name serves as the folder in SetUp and as the end of the test's name, where GoogleTest
// allows letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Tracks, ShippedTrack,
                         testing::Values("Test_Loop", "City_Speedway", "Sunset_Canyon", "Aurora_Peak", "Moon_Base"),
                         [](const auto& track) { return track.param; });

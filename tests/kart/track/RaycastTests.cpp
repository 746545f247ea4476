/*
 * Tests the downward queries that wheels make, on scenes of one or two triangles. A test first
 * adds its ground, then builds a tree from whatever is in the scene and loads it with InitRaycast;
 * ground added afterwards makes that tree stale. One hit record is kept for the whole test,
 * because a query takes the triangle of the previous hit as a hint for the next.
 */
#include "app/GameTypes.h"
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/describe/Types.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/SurfaceData.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/Raycast.h"
#include "kart/track/TriangleQuadtree.h"
#include "support/EngineTest.h"

using namespace OptimizedRaycast;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class WheelRaycast : public EngineTest {
protected:
    WheelRaycast() { AddGameTypes(Types::Known()); }

    // One triangle with its own SurfaceData on the same object. The guid decides its place among
    // the gathered triangles.
    Ref<SceneObject> AddTriangle(std::uint32_t guid, std::vector<Vec3> corners, bool isRoad) {
        const Ref<MeshColliderGUID> marker = Make<MeshColliderGUID>();
        marker->guid = guid;
        marker->collisionMesh = Assets::Make<Mesh>();
        marker->collisionMesh->positions = std::move(corners);
        marker->collisionMesh->triangles = {{0, 1, 2}};
        marker->object->Add<SurfaceData>()->isRoad = isRoad;
        return marker->object;
    }

    /// Level, and 10 m long and wide from the origin.
    Ref<SceneObject> AddFloor(std::uint32_t guid, float height, bool isRoad = true) {
        const Ref<SceneObject> floor = AddTriangle(guid, {{0, 0, 0}, {0, 0, 10}, {10, 0, 0}}, isRoad);
        floor->transform->SetPosition({0, height, 0});
        return floor;
    }

    static std::vector<Triangle> Ground() { return GatherTriangles(Scenes::FindAll<MeshColliderGUID>()); }

    // Builds from the ground that is in the scene at the time of the call, and gives a new asset
    // each time, so one can be damaged without touching another.
    static Ref<TextAsset> StoredTree() {
        const Ref<TextAsset> asset = Assets::Make<TextAsset>();
        asset->bytes = BuildCollisionTree(Ground())->Write();
        return asset;
    }

    bool Probe(float from, float to, float x = 2) { return Raycast::DoRaycast({x, from, 2}, {x, to, 2}, hit); }

    RaycastHit hit;
};

} // namespace

TEST_F(WheelRaycast, HitsOnlyFromTheFrontAndWithinTheTriangle) {
    const Ref<SceneObject> floor = AddFloor(1, 3);
    ASSERT_TRUE(Raycast::InitRaycast(StoredTree()));

    ASSERT_TRUE(Probe(5, 0));
    EXPECT_EQ(hit.point, (Vec3{2, 3, 2}));
    EXPECT_EQ(hit.normal, Vec3::up);
    EXPECT_FLOAT_EQ(hit.distance, 2);
    EXPECT_EQ(hit.triangle->surfaceData, floor->Get<SurfaceData>());

    // The segment includes its start but not its end, so two segments laid end to end can't both
    // hit the same ground.
    EXPECT_TRUE(Probe(3, 2)) << "starts on it";
    EXPECT_FALSE(Probe(4, 3)) << "ends on it";
    EXPECT_FALSE(Probe(0, 5)) << "from below";
    // The floor ends at the line x + z = 10, and 8.5 + 2 is just beyond it.
    EXPECT_FALSE(Probe(5, 0, 8.5f)) << "beside it";
    EXPECT_FALSE(Probe(5, 0, -5000)) << "outside the grid";
    // A miss also clears what the previous hit left in the record.
    EXPECT_EQ(hit.triangle, nullptr);
    EXPECT_EQ(hit.normal, Vec3::zero);
    EXPECT_EQ(hit.distance, std::numeric_limits<float>::max());
}

TEST_F(WheelRaycast, FindsTheNearerOfTwoLayersEvenWithAHintToTheLower) {
    AddFloor(1, 0);
    AddFloor(2, 0.5f, false);
    ASSERT_TRUE(Raycast::InitRaycast(StoredTree()));

    // Starts between the layers, so the record now holds the lower triangle. The next probe starts
    // above both and must not settle for that hint; the lower one is also road, which leaves list
    // first.
    ASSERT_TRUE(Probe(0.25f, -1));
    EXPECT_FLOAT_EQ(hit.point.y, 0);
    ASSERT_TRUE(Probe(1, -1));
    EXPECT_FLOAT_EQ(hit.point.y, 0.5f);
}

TEST_F(WheelRaycast, QuickQueryFollowsThePlaneOfTheLastHitUntilItIsOutOfReach) {
    AddFloor(1, 0);
    ASSERT_TRUE(Raycast::InitRaycast(StoredTree()));
    hit.distance = 7;
    // Without a triangle from an earlier hit there is no plane to follow, and the record stays
    // untouched.
    EXPECT_FALSE(Raycast::DoQuickRaycast({2, 1, 2}, {2, -1, 2}, hit));
    EXPECT_EQ(hit.distance, 7);

    ASSERT_TRUE(Probe(1, -1));
    // The floor is only 10 m long, but the quick query tests its endless plane and so hits at 50
    // as well.
    EXPECT_TRUE(Raycast::DoQuickRaycast({50, 0.5f, 50}, {50, -1, 50}, hit));
    EXPECT_EQ(hit.point, (Vec3{50, 0, 50}));
    EXPECT_FALSE(Raycast::DoQuickRaycast({2, 3, 2}, {2, 1, 2}, hit));
    EXPECT_EQ(hit.triangle, nullptr);
    // A quick miss leaves 0 here, where a full query leaves the largest float.
    EXPECT_EQ(hit.distance, 0);

    float t = -1;
    Raycast::RaycastPlane({0, 4, 0}, Vec3::down, {9, 1, 9}, Vec3::up, t);
    EXPECT_FLOAT_EQ(t, 3);
    // From behind the plane the result is 0, which replaces the 3 from the call before.
    Raycast::RaycastPlane({0, -4, 0}, Vec3::up, {9, 1, 9}, Vec3::up, t);
    EXPECT_EQ(t, 0);
}

TEST_F(WheelRaycast, GathersByGuidAndDropsOnlySteepMeshesThatAreNoRoad) {
    const std::vector<Vec3> upright{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    // The highest bit is set, so this guid comes last if compared unsigned and would come first if
    // signed.
    AddTriangle(0xF0000000, upright, true);
    AddTriangle(1, upright, false);
    // The box has steep sides and no SurfaceData, yet all of its 12 triangles stay; with the
    // upright road that makes 13. The upright mesh that isn't road is dropped.
    CreateFromJson(R"({"position": [0, 5, 0], "components": [{"type": "BoxCollider", "size": [2, 4, 6]},
        {"type": "MeshColliderGUID", "guid": 2, "isBox": true, "boxCollider": "."}]})");

    const std::vector<Triangle> ground = Ground();
    ASSERT_EQ(ground.size(), 13u);
    EXPECT_TRUE(ground.back().highPriority);
    // Half the box's size along each axis, in the order in which its faces are gathered. Each face
    // gives two triangles, hence index / 2.
    const Vec3 faces[] = {{0, 0, 3}, {-1, 0, 0}, {0, 0, -3}, {1, 0, 0}, {0, 2, 0}, {0, -2, 0}};
    for (int index = 0; index < 12; ++index) {
        EXPECT_EQ(ground[index].p.n, Normalise(faces[index / 2])) << index;
        EXPECT_NEAR(ground[index].p.SignedDistance(Vec3{0, 5, 0} + faces[index / 2]), 0, 1e-5f) << index;
    }
}

TEST_F(WheelRaycast, ABrokenOrStaleTreeLeavesNothingOfThePreviousTrack) {
    AddFloor(1, 0);
    const Ref<TextAsset> good = StoredTree(), broken = StoredTree();
    // Two assets were made above, so this cut leaves the good one whole.
    broken->bytes.resize(100);

    ASSERT_TRUE(Raycast::InitRaycast(good));
    EXPECT_FALSE(Raycast::InitRaycast(broken));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ends too early")));
    EXPECT_FALSE(Probe(1, -1));

    ASSERT_TRUE(Raycast::InitRaycast(good));
    // The scene now has two triangles and the stored tree knows one, so loading has to fail even
    // though the bytes are sound.
    AddFloor(2, 20);
    EXPECT_FALSE(Raycast::InitRaycast(good));
    EXPECT_THAT(TakeErrors(), ElementsAre("SOMEHOW TRIANGLES DON'T MATCH THE COLLISION DATA!",
                                          "Triangle Count: 2 Count should be: 1"));
    EXPECT_FALSE(Probe(1, -1));
}

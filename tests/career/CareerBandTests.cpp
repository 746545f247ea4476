/*
 * Checks the meshes that the career map's bands build from their points: a straight line at once,
 * and a path that grows frame by frame until it is complete.
 */
#include "engine/scene/SceneObject.h"
#include "progression/career/menus/CareerCupImages.h"
#include "support/EngineTest.h"

namespace {

class CareerBands : public EngineTest {
protected:
    template<class Band>
    static Ref<Band> MakeBand() {
        return SceneObject::CreateEmpty("Band", {}, TypeOf<RectTransform>())->Add<Band>();
    }
};

TEST_F(CareerBands, LieAroundTheirLine) {
    const Ref<CareerCupLineImage> line = MakeBand<CareerCupLineImage>();
    line->SetPoints({}, {0, 0, 0}, {100, 0, 0}, Color::white);
    const MeshBuilder& mesh = line->Built();
    // The band reaches 10 to each side of the line, with one pair of vertices at each end.
    EXPECT_EQ(mesh.positions, (std::vector<Vec3>{{0, 10, 0}, {0, -10, 0}, {100, 10, 0}, {100, -10, 0}}));
    EXPECT_EQ(mesh.uvs, (std::vector<Vec2>{{0, 0}, {1, 0}, {0, 1}, {1, 1}}));
    EXPECT_THAT(mesh.indices, testing::ElementsAre(0, 1, 2, 1, 3, 2));
}

TEST_F(CareerBands, GrowEvenlyRoundTheirBends) {
    const Ref<CareerCupPathImage> path = MakeBand<CareerCupPathImage>();
    // A point may be given twice.
    path->SetPoints(std::vector<Vec3>{{0, 0, 0}, {100, 0, 0}, {100, 0, 0}, {100, 200, 0}}, {}, Color::white, true);
    EXPECT_EQ(path->Built().VertexCount(), 0);

    // The path is 100 + 200 = 300 long and grows by 2 a frame. After 75 frames it is 150 long and
    // ends at (100, 50), with its edge 10 further right. It is complete after 150 frames, hence
    // the 80 more below.
    Frames(75);
    const std::vector<Vec3>& edges = path->Built().positions;
    ASSERT_NEAR(edges.size(), 2 * 150, 2);
    EXPECT_LT(Distance(edges.back(), {110, 50, 0}), 1.5f);

    Frames(80);
    EXPECT_EQ(path->Built().VertexCount(), 8);
}

} // namespace

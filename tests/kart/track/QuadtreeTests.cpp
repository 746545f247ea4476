/*
 * Tests the general quadtree by the order in which it returns items, and the outlines of both
 * kinds of tree by the pixels they leave in a rendered picture. Items are named by letters, so one
 * short string shows which nodes a query went through and in what order.
 */
#include "engine/render/Camera.h"
#include "engine/render/Debug.h"
#include "engine/render/Render.h"
#include "kart/track/Quadtree.h"
#include "kart/track/TriangleQuadtree.h"
#include "support/EngineTest.h"

namespace {

struct Item {
    char name;
    QuadtreeBoundingBox box;

    QuadtreeBoundingBox GetBoundingBox() const { return box; }
};

// Each item rests in the deepest node that holds it whole. With three levels a stays in the root,
// b straddles the middle (8, 8) of its quadrant and stays on the second level, and c and d reach
// the third.
Quadtree<Item> Filled(int levels) {
    Quadtree<Item> tree({0, 0, 16, 16}, levels);
    tree.Insert({'a', {1, 5, 1, 1}}); // Touches the middle.
    tree.Insert({'b', {8, 8, 2, 2}});
    tree.Insert({'c', {12, 4, 1, 1}});
    tree.Insert({'d', {-12, -12, 1, 1}});
    return tree;
}

// Keeps the order of retrieval, which the expectations depend on.
std::string NamesAround(const Quadtree<Item>& tree, QuadtreeBoundingBox box) {
    std::vector<Item> found;
    tree.RetrieveObjects(box, found);
    std::string names;
    for (const Item& item : found)
        names += item.name;
    return names;
}

struct Outlines : Component {
    void OnDrawDebug() override { draw(); }

    Function<void()> draw;
};

class DrawnTrees : public EngineTest {
protected:
    DrawnTrees() : EngineTest(Drawn(100, 100)) {}
};

} // namespace

TEST(Quadtree, GivesTheItemsOnTheWayDownToABoxDeepestFirst) {
    Quadtree<Item> tree = Filled(3);
    EXPECT_EQ(NamesAround(tree, {13, 3, 1, 1}), "cba");
    // b covers 6 to 10 and the query 12 to 14, so they don't touch. The query gives all that is in
    // the nodes on its way, and the caller has to test the boxes itself.
    EXPECT_EQ(NamesAround(tree, {13, 13, 1, 1}), "ba");
    EXPECT_EQ(NamesAround(tree, {-10, -10, 1, 1}), "da");
    EXPECT_EQ(NamesAround(tree, {0, 0, 1, 1}), "a");
    // With one level there is just the root, which gives everything in order of insertion.
    EXPECT_EQ(NamesAround(Filled(1), {13, 3, 1, 1}), "abcd");

    tree.Clear();
    EXPECT_EQ(NamesAround(tree, {13, 3, 1, 1}), "");
}

TEST_F(DrawnTrees, OutlineEachOfTheirNodes) {
    // From here a pixel is a fifth of a metre wide.
    const Ref<Camera> camera = Make<Camera>();
    camera->transform->SetPose({0, 10, 0}, Quat::FromEuler(90, 0, 0));
    // At a height of 10, a view of 90 degrees spans 20 m of ground, spread over 100 pixels.
    camera->fieldOfView = 90;
    camera->clear = Camera::Clear::Color;
    // The shift of 0.1 is half a pixel and puts lines inside pixels instead of between them. The
    // border at x = 8.1 is 40.5 pixels right of the middle, in column 90.
    const QuadtreeBoundingBox bounds{0.1f, 0.1f, 8, 8};
    const Quadtree<Item> items(bounds, 2);
    // Two triangles pass the limit of 1, so this tree splits. The other one holds no items and
    // must still show the lines between its children.
    const OptimizedRaycast::TriangleQuadtree ground(
        {{{1, 0, 1}, {1, 0, 2}, {2, 0, 1}}, {{-1, 0, -1}, {-1, 0, -2}, {-2, 0, -1}}}, bounds, 1, 2);
    const Ref<Outlines> outlines = Make<Outlines>();
    Debug::shown = true;
    for (const Function<void()>& draw :
         {Function<void()>([&] { items.DrawBounds(); }), Function<void()>([&] { ground.DrawBounds(); })}) {
        outlines->draw = draw;
        Frames(2);
        for (const auto& [x, y, isLine] :
             {std::tuple{50, 30, true}, {30, 50, true}, {90, 30, true}, {30, 30, false}, {95, 50, false}})
            EXPECT_EQ(Render::LastPicture().At(x, y).r > 200, isLine) << x << ", " << y;
    }
    // The flag outlives the test, so it has to be put back. The checks above are EXPECTs, which
    // let a failing test get this far.
    Debug::shown = false;
}

/*
 * Tests the collision tree from its stored bytes to its answers, together with the geometry
 * helpers for triangles and boxes. The stream tests share one hand-made tree and a second spelling
 * of it as bytes; they alter one or the other and expect either the same tree or a refusal with a
 * reason. The construction tests build trees small enough to work out by hand, turn them into a
 * grid of cells and query that. Boxes are given as a centre on x and z followed by half sizes.
 */
#include "kart/track/ExtraMath.h"
#include "kart/track/TriangleQuadtree.h"
#include "support/EngineTest.h"

#include <bit>

using namespace OptimizedRaycast;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// Faces up, and reaches `size` from its corner along x and z.
Triangle Flat(float x, float z, float size = 1, float height = 0) {
    // The second corner lies along z and the third along x, which makes Cross(b - a, c - a) point
    // up: (0, 16, 0) for size 4. Swapping two corners would turn the face down.
    return {{x, height, z}, {x, height, z + size}, {x + size, height, z}};
}

Triangle Road(Triangle triangle) {
    triangle.highPriority = true;
    return triangle;
}

// Two triangles, three nodes and a grid of 2 x 2 cells from (-8, -4), each cell 8 long on x and 4
// on z. Cells 0 and 3 lead to node 2, cell 1 to node 0 and cell 2 to node 1. Node 2 alone lists
// triangles, 1 before 0, so a lost order would show.
TriangleContainer SmallTree() {
    return {{false, true}, {{}, {}, {1, 0}}, {2, 0, 1, 2}, {false, false, false, true}, {{-8, 0, -4}, 2, 8, 4}};
}

/// Spells a stream out piece by piece, as the format's description does.
struct Spelling {
    Bytes bytes;

    Spelling& Raw(std::initializer_list<std::uint8_t> more) {
        bytes.insert(bytes.end(), more);
        return *this;
    }
    // Lowest byte first, so 8 becomes 8, 0, 0, 0. A negative argument wraps, and -1 comes out as
    // four bytes of 0xFF.
    Spelling& Int(std::uint32_t value) {
        for (int shift = 0; shift < 32; shift += 8)
            bytes.push_back(static_cast<std::uint8_t>(value >> shift));
        return *this;
    }
    // The bit pattern goes out unrounded: -8 is 0xC1000000 and is written as 00 00 00 C1.
    Spelling& Single(float value) { return Int(std::bit_cast<std::uint32_t>(value)); }
    Spelling& Text(std::string_view text) {
        // The length has to fit this one byte; the longest name used here has 34 characters.
        bytes.push_back(static_cast<std::uint8_t>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
        return *this;
    }
};

/// `SmallTree` as a stream; `spellNodes` adds the three items of its jagged array, `spellLists` what they refer to.
Bytes SmallTreeStream(const Function<void(Spelling&)>& spellNodes, const Function<void(Spelling&)>& spellLists) {
    Spelling s;
    s.Raw({0}).Int(1).Int(-1).Int(1).Int(0).Raw({12}).Int(2).Text("Vantor");
    s.Raw({5}).Int(1).Text("OptimizedRaycast.TriangleContainer").Int(8);
    s.Text("hasTrianglesOnTop").Text("quadtreeNodes").Text("raycastNodes").Text("nodeContainsMovingSurface");
    s.Text("rNodeStart").Text("rNodeCount").Text("xSize").Text("ySize").Raw({7, 3, 7, 7, 4, 0, 0, 0});
    s.Raw({1}).Text("System.UInt16[][]").Raw({14, 1}).Text("OptimizedRaycast.Vec3Serializable").Int(2);
    // Objects are referred to by number. The first four fields point to objects 3 to 6, which
    // follow further down, while the grid is written in place on the next lines.
    s.Raw({8, 11, 11}).Int(2).Raw({9}).Int(3).Raw({9}).Int(4).Raw({9}).Int(5).Raw({9}).Int(6);
    s.Raw({5}).Int(-7).Text("OptimizedRaycast.Vec3Serializable").Int(3).Text("x").Text("y").Text("z");
    s.Raw({0, 0, 0, 11, 11, 11}).Int(2).Single(-8).Single(0).Single(-4).Int(2).Single(8).Single(4);
    s.Raw({15}).Int(3).Int(2).Raw({1, 0, 1});
    // Object 4 announces three items, and whatever `spellNodes` appends at this point is read as
    // those three.
    spellNodes(s.Raw({7}).Int(4).Raw({1}).Int(1).Int(3).Raw({7, 14}));
    // Each index of object 5 takes two bytes, low one first, so 2, 0, 1, 2 fills eight bytes.
    s.Raw({15}).Int(5).Int(4).Raw({14, 2, 0, 0, 0, 1, 0, 2, 0}).Raw({15}).Int(6).Int(4).Raw({1, 0, 0, 0, 1});
    spellLists(s);
    // Object 10, the list {1, 0}, is there in every variant, so the third node can always refer to
    // it.
    return s.Raw({15}).Int(10).Int(2).Raw({14, 1, 0, 0, 0}).Raw({11}).bytes;
}

Bytes SmallTreeStream(const Function<void(Spelling&)>& spellNodes) {
    return SmallTreeStream(spellNodes, [](Spelling&) {});
}

using CollisionTree = EngineTest;

} // namespace

TEST(StoredTree, IsWrittenByteForByteAsTheFormatSays) {
    // An empty node is written as a reference to an array of length 0, here objects 8 and 9, and
    // not as one of the nulls that reading also accepts.
    const Bytes expected =
        SmallTreeStream([](Spelling& s) { s.Raw({9}).Int(8).Raw({9}).Int(9).Raw({9}).Int(10); },
                        [](Spelling& s) { s.Raw({15}).Int(8).Int(0).Raw({14, 15}).Int(9).Int(0).Raw({14}); });
    EXPECT_EQ(SmallTree().Write(), expected);
    EXPECT_EQ(TriangleContainer::Read(expected), SmallTree());
}

TEST(StoredTree, ReadsEveryWayToSayNull) {
    // A null node reads back as an empty list. It can be a 10 for each null, a 13 with the count
    // in one byte, or a 14 with the count in four.
    EXPECT_EQ(TriangleContainer::Read(SmallTreeStream([](Spelling& s) { s.Raw({10, 10, 9}).Int(10); })), SmallTree());
    EXPECT_EQ(TriangleContainer::Read(SmallTreeStream([](Spelling& s) { s.Raw({13, 2, 9}).Int(10); })), SmallTree());
    EXPECT_EQ(TriangleContainer::Read(SmallTreeStream([](Spelling& s) { s.Raw({14}).Int(2).Raw({9}).Int(10); })),
              SmallTree());
}

TEST(StoredTree, RefusesWhatWouldLeadAQueryAstray) {
    // Relies on Write putting down a tree as it is, so that a bad one reaches Read, which has to
    // refuse it.
    const auto changed = [](void (*change)(TriangleContainer&)) {
        TriangleContainer tree = SmallTree();
        change(tree);
        return tree.Write();
    };
    // The bad values lie just past what fits: two triangles allow indices 0 and 1, three nodes
    // allow 0 to 2, and a count of 3 asks for 9 cells where 4 are stored. Object 4 does exist, but
    // it is the outer array, and 13, 4 puts four nulls into three places.
    const std::pair<Bytes, const char*> cases[] = {
        {changed([](TriangleContainer& tree) { tree.quadtreeNodes[2][0] = 2; }), "a triangle that isn't there"},
        {changed([](TriangleContainer& tree) { tree.raycastNodes[3] = 3; }), "a node that isn't there"},
        {changed([](TriangleContainer& tree) { tree.grid.rNodeCount = 3; }), "don't fit its grid"},
        {changed([](TriangleContainer& tree) { tree.grid.rNodeCount = -2; }), "no cells"},
        {changed([](TriangleContainer& tree) { tree.grid.xSize = 0; }), "no cells"},
        {SmallTreeStream([](Spelling& s) { s.Raw({13, 2, 9}).Int(77); }), "object 77 is missing"},
        {SmallTreeStream([](Spelling& s) { s.Raw({13, 2, 9}).Int(4); }), "another type"},
        {SmallTreeStream([](Spelling& s) { s.Raw({13, 4}); }), "more items than its length"},
        {ToBytes("{}"), "no header"},
    };
    for (const auto& [bytes, reason] : cases) {
        const auto read = TriangleContainer::Read(bytes);
        // Ends the test if the read succeeded, so error() is asked of a failure alone.
        ASSERT_FALSE(read) << reason;
        EXPECT_THAT(read.error(), HasSubstr(reason));
    }
}

TEST(StoredTree, SurvivesAnyCutAndAnyChangedByte) {
    const Bytes whole = SmallTree().Write();
    for (std::size_t place = 0; place < whole.size(); ++place) {
        // Even a stream that lacks just its last byte has to be refused.
        EXPECT_FALSE(TriangleContainer::Read(std::span(whole).first(place))) << place;
        for (const std::uint8_t value : {0x00, 0x05, 0x07, 0x7F, 0xFF}) {
            Bytes damaged = whole;
            damaged[place] = value;
            const auto read = TriangleContainer::Read(damaged);
            // A changed byte may still give a readable tree, for instance when it already had that
            // value. Such a tree must then keep its indices in range.
            if (!read)
                continue;
            // In the intact tree this point is in cell 3, which leads to the one node with
            // triangles. There is one flag per triangle, so their number is the bound.
            for (const std::uint16_t triangle : read->GetTriangleIndices({1, 0, 1}))
                EXPECT_LT(triangle, read->hasTrianglesOnTop.size());
        }
    }
}

TEST(StoredTree, FindsCellsByTruncationAndNothingFarOutside) {
    // Offsets from the grid's start are divided by the cell size and cut towards zero, then joined
    // as x + 2 * z. (-12, 1) gives -0.5 and 1.25, so 0 + 2 = 2, although it is left of the grid.
    // (-16, 1) gives -1 + 2 = 1, while (-16, -3) gives -1, which is no cell.
    const std::pair<Vec3, std::optional<std::size_t>> cases[] = {
        {{-7, 50, -3}, 0}, {{1, 0, -3}, 1},    {{1, 0, 1}, 3},      {{-12, 0, 1}, 2},  {{-16, 0, 1}, 1},
        {{9, 0, -3}, 2},   {{-16, 0, -3}, {}}, {{1e30f, 0, 0}, {}}, {{NAN, 0, 0}, {}},
    };
    for (const auto& [point, cell] : cases) {
        EXPECT_EQ(SmallTree().grid.CellUnder(point), cell) << point.x << ", " << point.z;
        EXPECT_FALSE(SmallTree().NodeHasDynamicSurfaces(point));
    }
}

TEST_F(CollisionTree, SplitsAtItsLimitAndListsRoadFirstInEveryLeafThatItTouches) {
    const QuadtreeBoundingBox bounds{0, 0, 20, 20};
    std::vector ground{Flat(10, 10), Road(Flat(12, 12)), Flat(-15, -15)};
    // Three triangles stay below the limit of 4, so the root is the last node and holds them all,
    // road first.
    EXPECT_THAT(TriangleQuadtree(ground, bounds, 4, 2).nodes.back().triangleIndices, ElementsAre(1, 0, 2));

    // Reaches from x = -3 to 3 and so crosses the middle. As the fourth triangle it makes the root
    // split, and both children on the +z side must list it.
    ground.push_back(Road(Flat(-3, 10, 6)));
    TriangleQuadtree tree(ground, bounds, 4, 2);
    tree.CalculateRaycastNodes();
    EXPECT_THAT(tree.nodes[0].triangleIndices, IsEmpty());
    EXPECT_THAT(tree.DoRaycast2({5, 0, 5}), ElementsAre(1, 3, 0));
    EXPECT_THAT(tree.DoRaycast2({5, 0, -5}), IsEmpty());
    EXPECT_THAT(tree.DoRaycast2({-5, 0, 5}), ElementsAre(3));
    EXPECT_THAT(tree.DoRaycast2({-5, 0, -5}), ElementsAre(2));

    // Cells are 20 wide and start at -20, so (10, -10) is in column 1 of row 0, which is cell 1.
    tree.CheckDynamicSurfaces({10, -10, 2, 2});
    EXPECT_THAT(tree.ToContainer()->nodeContainsMovingSurface, ElementsAre(false, true, false, false));
}

TEST_F(CollisionTree, KeepsATriangleThatFitsNoChildInTheParent) {
    // Two triangles reach the limit of 2 and force a split, but the one at 90 is outside the
    // bounds of -20 to 20 and so outside each child.
    const TriangleQuadtree tree({Flat(1, 1), Flat(90, 90)}, {0, 0, 20, 20}, 2, 2);
    EXPECT_THAT(tree.nodes[0].triangleIndices, ElementsAre(1));
    EXPECT_THAT(TakeErrors(), ElementsAre("NO suitable index found! This should not happen"));
}

TEST_F(CollisionTree, RefusesMoreTrianglesThanItsIndicesCount) {
    // A single level forbids splitting, so all the triangles stay in one node however far they
    // exceed its limit of 8.
    TriangleQuadtree tree(std::vector(TriangleContainer::capacity + 1, Flat(0, 0)), {0, 0, 2, 2}, 8, 1);
    tree.CalculateRaycastNodes();
    EXPECT_FALSE(tree.ToContainer());
}

TEST(TrackGeometry, KnowsWhatLiesOnTop) {
    const Triangle lower = Flat(0, 0, 4);
    // The lower triangle ends at the line x + z = 4. (3, 3) is beyond it, and sharing just the
    // corner (4, 0) doesn't count. Height counts too: 6 above still overlaps, 6.1 no longer does.
    const std::tuple<const char*, Triangle, bool> cases[] = {
        {"across an edge", Flat(1, 1, 4, 0.5f), true}, {"wholly within", Flat(1, 1, 1, 6), true},
        {"wholly over it", Flat(-5, -5, 20, 1), true}, {"a bridge", Flat(1, 1, 4, 6.1f), false},
        {"below", Flat(1, 1, 4, -0.5f), false},        {"beside", Flat(3, 3, 4, 0.5f), false},
        {"a neighbour", Flat(4, 0, 4), false},
    };
    for (const auto& [name, upper, overlaps] : cases)
        EXPECT_EQ(ExtraMath::TriangleOverlaps(lower, upper), overlaps) << name;
}

TEST(TrackGeometry, KnowsWhichTrianglesTouchABox) {
    const QuadtreeBoundingBox box{0, 0, 2, 2};
    // With the padding of 1 the box reaches from -3 to 3, border included. The last triangle's
    // near edge is x + z = 7 and the box's corner adds up to 6, so they miss each other although
    // their bounding rectangles overlap.
    const std::tuple<const char*, Triangle, bool> cases[] = {
        {"within", Flat(0, 0), true},
        {"all round it", Flat(-10, -10, 40), true},
        {"only edges cross", {{-9, 0, 0}, {9, 0, 1}, {9, 0, 0}}, true},
        {"on the padding's border", Flat(3, 0), true},
        {"just beyond", Flat(3.1f, 0), false},
        {"past a corner", {{-1, 0, 8}, {9, 0, 9}, {8, 0, -1}}, false},
    };
    for (const auto& [name, triangle, touches] : cases)
        EXPECT_EQ(ExtraMath::TriangleRectIntersect(triangle, box, 1), touches) << name;
}

TEST(TrackGeometry, KnowsWhichBoxFitsAnotherOnceItIsShrunk) {
    // The first box is shrunk by 0.5 on each side and must then lie within the second. A centre at
    // 0.5 reaches 0.5 + 3.5 = 4 and fits; at 0.6 it reaches 4.1.
    const std::tuple<const char*, QuadtreeBoundingBox, bool> cases[] = {
        {"the same", {0, 0, 4, 4}, true},
        {"reaches out by the margin", {0.5f, 0, 4, 4}, true},
        {"reaches out further", {0.6f, 0, 4, 4}, false},
        {"wider on both sides", {0, 0, 4.6f, 1}, false},
        {"all round it", {0, 0, 9, 9}, false},
        {"beside it", {9, 0, 1, 1}, false}};
    for (const auto& [name, box, fits] : cases)
        EXPECT_EQ(ExtraMath::BoundingBoxOverlap(box, {0, 0, 4, 4}, 0.5f), fits) << name;
}

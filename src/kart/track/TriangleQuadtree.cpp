/*
 * Sorts ground triangles into a tree of rectangles, lays a uniform grid over it and packs both
 * into the stored container. Nodes sit in one vector and refer to each other and to triangles by
 * index. The constructor inserts all the triangles; the grid is then computed from the depth
 * reached, and flags must be set before the container is made, because it takes copies. A triangle
 * near a border is listed in several leaves, so a look-up can read a single leaf.
 */
#include "kart/track/TriangleQuadtree.h"

#include "engine/base/Log.h"
#include "kart/track/ExtraMath.h"

#include <algorithm>

namespace OptimizedRaycast {
namespace {

// Gives cells of 3 to 5 m on a whole track: a dozen triangles each, in a file of about 150 KB.
constexpr int trackMaxObjects = 16;
// The root is level 1, so level 8 allows 128 cells a side and at most 21845 nodes, which 16-bit
// indices can count.
constexpr int trackMaxLevels = 8;

} // namespace

TriangleQuadtree::TriangleQuadtree(std::vector<Triangle> triangleList, QuadtreeBoundingBox bounds, int maxObjects,
                                   int maxLevels)
    : triangles(std::move(triangleList)), nodes{{.bounds = bounds}}, maxObjects(maxObjects), maxLevels(maxLevels) {
    for (int triangle = 0; triangle < std::ssize(triangles); ++triangle)
        Insert(triangle, 0);
    Log::Info(fmt::format("Node count: {}", nodes.size()));
}

// Nodes are passed by index throughout, since a split moves them all.
void TriangleQuadtree::Insert(int triangle, int node) {
    if (nodes[node].hasChildren && InsertIntoChildren(triangle, node))
        return;
    std::vector<int>& held = nodes[node].triangleIndices;
    // A high-priority triangle goes to the front, which keeps such triangles ahead of the others
    // through each later hand-down.
    held.insert(triangles[triangle].highPriority ? held.begin() : held.end(), triangle);
    // With a limit of 16, the sixteenth triangle splits the leaf; at the last level the list just
    // grows. A node that has children keeps what none of them took.
    if (nodes[node].hasChildren || std::ssize(held) < maxObjects || nodes[node].level >= maxLevels)
        return;

    // Taken out before the split, whose push_back may reallocate `nodes` and leave `held`
    // dangling.
    std::vector<int> toHandDown = std::move(held);
    Split(node);
    std::erase_if(toHandDown, [&](int other) { return InsertIntoChildren(other, node); });
    nodes[node].triangleIndices = std::move(toHandDown);
}

bool TriangleQuadtree::InsertIntoChildren(int triangle, int node) {
    bool isPlaced = false;
    // A copy, since Insert below may split a child and move the nodes.
    const std::array<int, 4> children = nodes[node].childIndices;
    for (const int child : children) {
        if (ExtraMath::TriangleRectIntersect(triangles[triangle], nodes[child].bounds, padding)) {
            Insert(triangle, child);
            isPlaced = true;
        }
    }
    if (!isPlaced)
        Log::Error("NO suitable index found! This should not happen");
    return isPlaced;
}

void TriangleQuadtree::Split(int node) {
    const int level = nodes[node].level + 1;
    for (int slot = 0; slot < 4; ++slot) {
        nodes[node].childIndices[slot] = static_cast<int>(nodes.size());
        nodes.push_back({.bounds = nodes[node].bounds.Quarter(slot), .level = level});
    }
    nodes[node].hasChildren = true;
    depth = std::max(depth, level);
}

void TriangleQuadtree::CalculateRaycastNodes() {
    const QuadtreeBoundingBox& root = nodes.front().bounds;
    // Each level halves the cells. With a root half-width of 100 and a depth of 4 there are 8
    // cells a side, each with a half-width of 12.5; column 3 then has its centre 7 * 12.5 = 87.5
    // from the left edge.
    const int count = 1 << (depth - 1);
    const Vec2 half = Vec2{root.halfWidth, root.halfHeight} / static_cast<float>(count);
    grid = {{root.BottomLeft().x, 0, root.BottomLeft().y}, count, 2 * half.x, 2 * half.y};
    Log::Info(fmt::format("Raycast node count: {}", count * count));

    raycastNodes.clear();
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < count; ++column) {
            const Vec2 centre = root.BottomLeft() + Scale(half, {2.0f * column + 1, 2.0f * row + 1});
            raycastNodes.push_back(LeafHolding({centre.x, centre.y, half.x, half.y}));
        }
    }
}

// By the cell's centre, which is far from every border whatever the size of the cells.
int TriangleQuadtree::LeafHolding(const QuadtreeBoundingBox& cell) const {
    int index = 0;
    while (nodes[index].hasChildren) {
        const TriangleQuadtreeNode& node = nodes[index];
        // Right of the middle picks slot 0 or 1, left of it 2 or 3; the half with the greater y
        // takes the even ones. Quarter must number its rectangles in the same way.
        index = node.childIndices[(cell.x > node.bounds.x ? 0 : 2) + (cell.y > node.bounds.y ? 0 : 1)];
    }
    return index;
}

// A pair that shares several leaves is visited once in each, so `visit` must bear repetition.
void TriangleQuadtree::ProcessTriangles(const Function<void(Triangle&, Triangle&)>& visit) {
    for (const TriangleQuadtreeNode& node : nodes) {
        if (node.hasChildren)
            continue;
        for (const int first : node.triangleIndices)
            for (const int second : node.triangleIndices)
                if (first != second)
                    visit(triangles[first], triangles[second]);
    }
}

void TriangleQuadtree::CheckDynamicSurfaces(const QuadtreeBoundingBox& bounds) {
    for (TriangleQuadtreeNode& node : nodes) {
        // Touching edges count: centres 14 apart with halves of 10 and 4 meet. Flags are never
        // cleared here, so calls for several surfaces add up.
        const bool meets = std::abs(node.bounds.x - bounds.x) <= node.bounds.halfWidth + bounds.halfWidth &&
                           std::abs(node.bounds.y - bounds.y) <= node.bounds.halfHeight + bounds.halfHeight;
        if (meets && !node.hasChildren)
            node.hasDynamicSurfaces = true;
    }
}

// Before the grid is computed its count is 0, so no point gets a cell and the result is empty.
std::span<const int> TriangleQuadtree::DoRaycast2(Vec3 start) const {
    const std::optional<std::size_t> cell = grid.CellUnder(start);
    return cell ? nodes[raycastNodes[*cell]].triangleIndices : std::span<const int>();
}

void TriangleQuadtree::DrawBounds() const {
    for (const TriangleQuadtreeNode& node : nodes)
        node.bounds.DrawBox(QuadtreeBoundingBox::treeColor);
}

std::expected<TriangleContainer, std::string> TriangleQuadtree::ToContainer() const {
    if (std::max(triangles.size(), nodes.size()) > TriangleContainer::capacity)
        return std::unexpected(fmt::format("{} triangles in {} nodes: a stored tree holds {} of each at most",
                                           triangles.size(), nodes.size(), TriangleContainer::capacity));
    TriangleContainer container{.grid = grid};
    for (const Triangle& triangle : triangles)
        container.hasTrianglesOnTop.push_back(triangle.hasTrianglesOnTop);
    for (const TriangleQuadtreeNode& node : nodes)
        container.quadtreeNodes.emplace_back(node.triangleIndices.begin(), node.triangleIndices.end());
    for (const int node : raycastNodes) {
        container.raycastNodes.push_back(static_cast<std::uint16_t>(node));
        container.nodeContainsMovingSurface.push_back(nodes[node].hasDynamicSurfaces);
    }
    return container;
}

std::expected<TriangleContainer, std::string> BuildCollisionTree(std::vector<Triangle> ground) {
    if (ground.empty())
        return std::unexpected("there is no ground");
    Box bounds{ground.front().a, ground.front().a};
    for (const Triangle& triangle : ground)
        for (const Vec3 corner : {triangle.a, triangle.b, triangle.c})
            bounds.Include(corner);

    TriangleQuadtree tree(std::move(ground), QuadtreeBoundingBox::Under(bounds).Grown(TriangleQuadtree::padding),
                          trackMaxObjects, trackMaxLevels);
    tree.CalculateRaycastNodes();
    tree.ProcessTriangles([](Triangle& lower, Triangle& upper) {
        // Keeps a true found with an earlier pair; a plain assignment would leave the answer of
        // the last one.
        lower.hasTrianglesOnTop = lower.hasTrianglesOnTop || ExtraMath::TriangleOverlaps(lower, upper);
    });
    return tree.ToContainer();
}

} // namespace OptimizedRaycast

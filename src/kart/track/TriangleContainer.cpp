/*
 * Turns the bytes of a stored collision tree into a TriangleContainer and back, and answers which
 * triangles lie in the grid cell under a point. Reading decodes the NRBF fields first and then
 * checks sizes and indices as a whole, since the queries rely on both. A query goes from point to
 * cell, from cell to node and from node to its triangle list. Reading and writing name the same
 * fields, so a change to one needs the same change to the other.
 */
#include "kart/track/TriangleContainer.h"

#include "kart/track/Nrbf.h"

#include <algorithm>

namespace OptimizedRaycast {
namespace {

constexpr std::string_view libraryName = "Vantor";
constexpr std::string_view containerClass = "OptimizedRaycast.TriangleContainer";
constexpr std::string_view vectorClass = "OptimizedRaycast.Vec3Serializable";

TriangleContainer FromStream(const Nrbf::Reader& stream) {
    const Nrbf::View root = stream.Root().OfClass(containerClass);
    TriangleContainer container;
    container.hasTrianglesOnTop = root["hasTrianglesOnTop"].Array<bool>();
    // A null entry becomes a node without triangles; it still takes its place in the list, because
    // raycastNodes refers to nodes by position.
    for (const Nrbf::View node : root["quadtreeNodes"].Items())
        container.quadtreeNodes.push_back(node.IsNull() ? std::vector<std::uint16_t>() : node.Array<std::uint16_t>());
    container.raycastNodes = root["raycastNodes"].Array<std::uint16_t>();
    container.nodeContainsMovingSurface = root["nodeContainsMovingSurface"].Array<bool>();
    const Nrbf::View start = root["rNodeStart"].OfClass(vectorClass);
    container.grid = {{start["x"].Number<float>(), start["y"].Number<float>(), start["z"].Number<float>()},
                      root["rNodeCount"].Number<std::int32_t>(),
                      root["xSize"].Number<float>(),
                      root["ySize"].Number<float>()};
    return container;
}

bool AreAllBelow(std::span<const std::uint16_t> indices, std::size_t count) {
    return std::ranges::all_of(indices, [count](std::uint16_t index) { return index < count; });
}

/// Queries check nothing, so this is what keeps them within their arrays.
std::optional<std::string> FindFault(const TriangleContainer& container) {
    const RaycastGrid& grid = container.grid;
    // Written as a negated "greater than", the size test also refuses NaN, for which such a
    // comparison is false.
    if (grid.rNodeCount < 1 || !IsFinite(grid.rNodeStart) || !(grid.xSize > 0 && grid.ySize > 0))
        return "its grid has no cells";
    // Widened before multiplying: a count of 65536 would overflow an int when squared.
    const std::size_t cells = static_cast<std::size_t>(grid.rNodeCount) * grid.rNodeCount;
    if (container.raycastNodes.size() != cells || container.nodeContainsMovingSurface.size() != cells)
        return "its lists of cells don't fit its grid";
    if (!AreAllBelow(container.raycastNodes, container.quadtreeNodes.size()))
        return "a cell names a node that isn't there";
    for (const std::vector<std::uint16_t>& node : container.quadtreeNodes)
        if (!AreAllBelow(node, container.hasTrianglesOnTop.size()))
            return "a node names a triangle that isn't there";
    return {};
}

} // namespace

std::optional<std::size_t> RaycastGrid::CellUnder(Vec3 point) const {
    // Counted in floating point, where a kart that is very far away, or at no place at all, overflows nothing.
    const double count = rNodeCount;
    // Column plus count times row; y plays no part. With 4 cells a side, each of size 2 and
    // starting at the origin, x 5 and z 3 give 2 + 4 * 1 = 6. Truncation goes toward zero, so x -1
    // still counts as column 0.
    const double cell =
        std::trunc((point.x - rNodeStart.x) / xSize) + count * std::trunc((point.z - rNodeStart.z) / ySize);
    // NaN fails this test too and ends in no cell, so the conversion to an integer is reached just
    // by values in range.
    if (cell >= 0 && cell < count * count)
        return static_cast<std::size_t>(cell);
    return {};
}

std::expected<TriangleContainer, std::string> TriangleContainer::Read(std::span<const std::uint8_t> bytes) {
    try {
        TriangleContainer container = FromStream(Nrbf::Reader(bytes));
        if (const std::optional<std::string> fault = FindFault(container))
            return std::unexpected(*fault);
        return container;
    } catch (const Nrbf::Error& error) {
        return std::unexpected(error.what());
    }
}

Bytes TriangleContainer::Write() const {
    using Nrbf::Value;
    std::vector<Value> nodes;
    std::ranges::transform(quadtreeNodes, std::back_inserter(nodes), Value::Array<std::uint16_t>);
    const Vec3 start = grid.rNodeStart;
    const Value root =
        Value::Class(containerClass, {{"hasTrianglesOnTop", Value::Array(hasTrianglesOnTop)},
                                      {"quadtreeNodes", Value::Jagged(Nrbf::Primitive::UInt16, std::move(nodes))},
                                      {"raycastNodes", Value::Array(raycastNodes)},
                                      {"nodeContainsMovingSurface", Value::Array(nodeContainsMovingSurface)},
                                      {"rNodeStart", Value::Class(vectorClass, {{"x", Value::Number(start.x)},
                                                                                {"y", Value::Number(start.y)},
                                                                                {"z", Value::Number(start.z)}})},
                                      {"rNodeCount", Value::Number(grid.rNodeCount)},
                                      {"xSize", Value::Number(grid.xSize)},
                                      {"ySize", Value::Number(grid.ySize)}});
    return Nrbf::Write(root, libraryName);
}

// The span points into quadtreeNodes, so it holds as long as the container is neither changed nor
// destroyed. A container filled by hand must keep the rules of FindFault, since no index is
// checked here.
std::span<const std::uint16_t> TriangleContainer::GetTriangleIndices(Vec3 start) const {
    const std::optional<std::size_t> cell = grid.CellUnder(start);
    return cell ? quadtreeNodes[raycastNodes[*cell]] : std::span<const std::uint16_t>();
}

} // namespace OptimizedRaycast

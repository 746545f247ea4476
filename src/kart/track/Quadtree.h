#pragma once

#include "kart/track/QuadtreeBoundingBox.h"

#include <optional>
#include <vector>

/// Something that tells its place on the ground plane.
template<class T>
concept QuadtreeItem = requires(const T& item) {
    { item.GetBoundingBox() } -> std::convertible_to<QuadtreeBoundingBox>;
};

/// A complete tree of fixed depth in one array. Each item lies in the smallest node that holds it whole.
template<QuadtreeItem T>
class Quadtree {
public:
    Quadtree(QuadtreeBoundingBox bounds, int maxLevels) : maxLevels(maxLevels), nodes{{1, bounds, {}}} {
        // Filled level by level, the children of node i come to lie at 4i + 1 to 4i + 4.
        for (std::size_t parent = 0; nodes[parent].level < maxLevels; ++parent)
            for (int slot = 0; slot < 4; ++slot)
                nodes.push_back({nodes[parent].level + 1, nodes[parent].bounds.Quarter(slot), {}});
    }

    void Insert(T item, std::size_t nodeIndex = 0) {
        while (const auto child = ChildHolding(item.GetBoundingBox(), nodeIndex))
            nodeIndex = *child;
        nodes[nodeIndex].objects.push_back(std::move(item));
    }

    /// Appends the items of the smallest node that holds `bounds` whole, then those of each node above it.
    void RetrieveObjects(const QuadtreeBoundingBox& bounds, std::vector<T>& found, std::size_t nodeIndex = 0) const {
        if (const auto child = ChildHolding(bounds, nodeIndex))
            RetrieveObjects(bounds, found, *child);
        found.insert(found.end(), nodes[nodeIndex].objects.begin(), nodes[nodeIndex].objects.end());
    }

    void Clear() {
        for (Node& node : nodes)
            node.objects.clear();
    }

    void DrawBounds() const {
        for (const Node& node : nodes)
            node.bounds.DrawBox(QuadtreeBoundingBox::treeColor);
    }

private:
    struct Node {
        int level;
        QuadtreeBoundingBox bounds;
        std::vector<T> objects;
    };

    /// None for a box that touches one of the node's centre lines.
    std::optional<std::size_t> ChildHolding(const QuadtreeBoundingBox& box, std::size_t nodeIndex) const {
        const Node& node = nodes[nodeIndex];
        const Vec2 low = box.BottomLeft(), high = box.TopRight();
        const bool isRight = low.x > node.bounds.x, isLeft = high.x < node.bounds.x;
        const bool isAbove = low.y > node.bounds.y, isBelow = high.y < node.bounds.y;
        if (node.level >= maxLevels || !(isRight || isLeft) || !(isAbove || isBelow))
            return {};
        return 4 * nodeIndex + 1 + (isRight ? 0 : 2) + (isAbove ? 0 : 1);
    }

    int maxLevels;
    std::vector<Node> nodes;
};

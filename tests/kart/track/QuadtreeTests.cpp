#include "kart/track/Quadtree.h"

#include <gtest/gtest.h>

namespace {

struct Item {
    char name;
    QuadtreeBoundingBox box;

    QuadtreeBoundingBox GetBoundingBox() const { return box; }
};

Quadtree<Item> Filled(int levels) {
    Quadtree<Item> tree({0, 0, 16, 16}, levels);
    tree.Insert({'a', {1, 5, 1, 1}}); // Touches the middle.
    tree.Insert({'b', {8, 8, 2, 2}});
    tree.Insert({'c', {12, 4, 1, 1}});
    tree.Insert({'d', {-12, -12, 1, 1}});
    return tree;
}

std::string NamesAround(const Quadtree<Item>& tree, QuadtreeBoundingBox box) {
    std::vector<Item> found;
    tree.RetrieveObjects(box, found);
    std::string names;
    for (const Item& item : found)
        names += item.name;
    return names;
}

} // namespace

TEST(Quadtree, GivesTheItemsOnTheWayDownToABoxDeepestFirst) {
    Quadtree<Item> tree = Filled(3);
    EXPECT_EQ(NamesAround(tree, {13, 3, 1, 1}), "cba");
    EXPECT_EQ(NamesAround(tree, {13, 13, 1, 1}), "ba");
    EXPECT_EQ(NamesAround(tree, {-10, -10, 1, 1}), "da");
    EXPECT_EQ(NamesAround(tree, {0, 0, 1, 1}), "a");
    EXPECT_EQ(NamesAround(Filled(1), {13, 3, 1, 1}), "abcd");

    tree.Clear();
    EXPECT_EQ(NamesAround(tree, {13, 3, 1, 1}), "");
}

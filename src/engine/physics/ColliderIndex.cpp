#include "engine/physics/ColliderIndex.h"

#include "engine/physics/ColliderProxy.h"

namespace {

/// A collider that has moved gets so much room around it, and leaves its tree alone until it is out of that.
constexpr float roomToMove = 2;
constexpr int fewNewcomers = 8;

} // namespace

void ColliderIndex::Place(ColliderProxy& proxy) {
    btDbvt& tree = trees[proxy.layer.index];
    btDbvtVolume volume = VolumeOf(proxy.bounds);
    if (proxy.entry.tree == &tree) {
        tree.update(proxy.entry.leaf, volume, roomToMove);
    } else {
        Withdraw(proxy);
        proxy.entry = {&tree, tree.insert(volume, &proxy)};
        ++newcomers[proxy.layer.index];
    }
}

void ColliderIndex::Withdraw(ColliderProxy& proxy) {
    if (const Entry entry = std::exchange(proxy.entry, {}); entry.tree)
        entry.tree->remove(entry.leaf);
}

// Things come in the order in which they stand along a road, which grows a tree that is hardly better than a list.
const btDbvt& ColliderIndex::Balanced(int layer) {
    btDbvt& tree = trees[layer];
    if (newcomers[layer] > tree.m_leaves / 2 + fewNewcomers) {
        newcomers[layer] = 0;
        tree.optimizeTopDown(fewNewcomers);
    }
    return tree;
}

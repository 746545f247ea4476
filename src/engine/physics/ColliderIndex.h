#pragma once

#include "engine/math/Shapes.h"
#include "engine/physics/BulletMath.h"
#include "engine/scene/Layers.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <array>
#include <bit>

class ColliderProxy;

/// Finds the colliders whose bounds may meet a box or a segment. Each layer has its own tree, so that a question about
/// a few walls doesn't wade through hundreds of coins.
class ColliderIndex {
public:
    /// Where a collider stands in the index.
    struct Entry {
        btDbvt* tree = nullptr;
        btDbvtNode* leaf = nullptr;
    };

    void Place(ColliderProxy& proxy);
    void Withdraw(ColliderProxy& proxy);

    /// `visit` gets each in no certain order, and must not change the index.
    template<class Visit>
    void InBox(const Box& bounds, LayerMask layers, Visit visit) {
        const btDbvtVolume volume = VolumeOf(bounds);
        Visitor visitor(visit);
        ForEachTree(layers,
                    [&](const btDbvt& tree) { tree.collideTVNoStackAlloc(tree.m_root, volume, stack, visitor); });
    }

    template<class Visit>
    void AlongSegment(Vec3 from, Vec3 to, LayerMask layers, Visit visit) {
        const Vec3 direction = Normalise(to - from);
        const btVector3 zero(0, 0, 0);
        btVector3 inverse = zero;
        unsigned signs[3];
        for (int axis = 0; axis < 3; ++axis) {
            inverse[axis] = direction[axis] == 0 ? BT_LARGE_FLOAT : 1 / direction[axis];
            signs[axis] = direction[axis] < 0;
        }
        Visitor visitor(visit);
        ForEachTree(layers, [&](const btDbvt& tree) {
            tree.rayTestInternal(tree.m_root, ToBullet(from), ToBullet(to), inverse, signs, Distance(from, to), zero,
                                 zero, stack, visitor);
        });
    }

private:
    template<class Visit>
    struct Visitor final : btDbvt::ICollide {
        explicit Visitor(Visit& visit) : visit(visit) {}

        using ICollide::Process;
        void Process(const btDbvtNode* leaf) override { visit(*static_cast<ColliderProxy*>(leaf->data)); }

        Visit& visit;
    };

    static btDbvtVolume VolumeOf(const Box& box) { return btDbvtVolume::FromMM(ToBullet(box.min), ToBullet(box.max)); }

    template<class Search>
    void ForEachTree(LayerMask layers, Search search) {
        for (std::uint32_t left = layers.bits; left != 0; left &= left - 1)
            if (const int layer = std::countr_zero(left); !trees[layer].empty())
                search(Balanced(layer));
    }
    const btDbvt& Balanced(int layer);

    std::array<btDbvt, 32> trees;
    /// How many each tree has taken in since it was last balanced.
    std::array<int, 32> newcomers{};
    /// Kept between searches, which therefore don't allocate.
    btNodeStack stack;
};

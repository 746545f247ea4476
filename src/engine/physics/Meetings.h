#pragma once

#include "engine/physics/Contact.h"
#include "engine/scene/Component.h"

#include <array>
#include <compare>
#include <vector>

class ColliderProxy;

/// Which colliders touch. A step collects them; comparing that with the step before tells the game who entered,
/// stayed and left.
class Meetings {
public:
    Meetings();

    void AddTrigger(const ColliderProxy& a, const ColliderProxy& b);
    /// The normal points towards `a`. Points that face the same way count as one.
    void AddContact(const ColliderProxy& a, const ColliderProxy& b, ContactPoint point);
    /// Calls the game, and begins the next step's collection.
    void Deliver();

private:
    struct Key {
        std::uint64_t older, younger;
        bool isTrigger;

        auto operator<=>(const Key&) const = default;
    };

    struct Side {
        Ref<Collider> collider;
        Ref<SceneObject> bodyObject;
    };

    struct Meeting {
        Key key;
        Side older, younger;
        /// With normals towards the older one.
        std::array<ContactPoint, 4> points{};
        std::size_t pointCount = 0;
    };

    static Meeting Between(const ColliderProxy& a, const ColliderProxy& b, bool isTrigger);
    static bool AreBothStillOn(const Meeting& meeting);
    static void Tell(const Meeting& meeting, Phase phase);

    std::vector<Meeting> current, previous;
};

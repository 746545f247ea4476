#pragma once

#include "engine/animation/Ease.h"
#include "engine/base/Event.h"
#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/describe/TypeOf.h"
#include "engine/math/Vectors.h"

class SceneObject;
class Transform;

/// Icons burst out onto a ring, pause, and fly into a target one after another. They are tweens, so they go on when
/// whoever began them is hidden or gone: the callbacks must capture handles, and check them.
///
///     FlyIn{.icon = star, .parent = effects, .from = card->Position(), .target = bar, .count = 8}.Play();
struct FlyIn {
    struct Motion {
        Ease ease;
        float seconds;

        static void Describe(Description<Motion>& d);
    };
    struct Phase {
        Motion scale, rotate, move;

        static void Describe(Description<Phase>& d);
    };
    struct Range {
        float least, most;
    };

    /// The template of one icon.
    Ref<SceneObject> icon;
    Ref<SceneObject> parent;
    /// In the world.
    Vec3 from;
    Ref<Transform> target;
    int count = 1;
    /// Of the ring, in the parent's units.
    Range radius{70, 130};
    /// The size on the ring, as a factor of the size in which the icons arrive.
    Range peakScale{1, 1.5f};
    /// The icons grow out of nothing; else they begin in the template's size.
    bool beginsUnseen = true;
    Phase burst{{Ease::OutCubic, 0.3f}, {Ease::OutQuad, 0.3f}, {Ease::OutBack, 0.4f}};
    Phase flight{{Ease::OutQuad, 0.8f}, {Ease::OutQuad, 0.3f}, {Ease::OutQuad, 0.8f}};
    /// For each icon: when it has been made, and when it arrives. It also arrives if it or the target is gone by then.
    Function<void(SceneObject&)> onMade;
    Function<void()> onArrival;

    /// For each icon that is seen to arrive, whatever it is.
    static inline Event<> landed;

    /// Icons of any kind are on their way.
    static bool IsAnyFlying();
    void Play() const;
};

/// Lets something of scale 1 swell by a fifth and return, in a quarter of a second.
void Pulse(const Ref<SceneObject>& object);

#pragma once

#include "engine/animation/Ease.h"
#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/math/Quat.h"

#include <vector>

class Transform;

namespace Tween {

/// Motions and calls at their times. A single tween is a timeline with one step.
class Timeline {
public:
    enum class Property { Position, LocalPosition, Scale, Rotation };

    /// A call, or else a motion.
    struct Step {
        Function<void()> call;
        Ref<Transform> target;
        Property property = Property::Position;
        Vec3 to;
        Ease ease = Ease::Linear;
        float begin = 0;
        float seconds = 0;

        bool begun = false;
        /// Not told by the time alone: a call may complete its own timeline while later steps are due as well.
        bool passed = false;
        Vec3 from;
        Quat fromRotation;
    };

    std::uint64_t number = 0;
    bool pingPong = false;
    bool ended = false;

    float Length() const { return length; }
    void Add(Step step);
    /// Takes the steps of `other`, from the time `begin` on.
    void Adopt(Timeline& other, float begin);
    void Lengthen(float seconds) { length += seconds; }
    bool Moves(const Transform& target) const;

    void Advance(float seconds);
    void Complete();

private:
    void GoForwardTo(float goal);
    void GoBackTo(float goal);
    bool HasLostAllTargets() const;

    std::vector<Step> steps;
    float length = 0;
    /// The way back ends below zero, so that it also undoes what takes no time at the beginning.
    float time = 0;
    bool backwards = false;
};

} // namespace Tween

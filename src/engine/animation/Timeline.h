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
    /// Below zero before the first advance, so that steps at time 0 still lie ahead.
    float time = -1;
    bool backwards = false;
};

} // namespace Tween

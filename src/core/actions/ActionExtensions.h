#pragma once

#include "core/actions/Easing.h"
#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/math/Quat.h"

#include <memory>
#include <string>

class SceneObject;

namespace Tessaly {

class Action;

/// A step, which keeps its queue alive: one can be appended to even after the queue has run out.
using ActionLink = std::shared_ptr<Action>;

/// The factories of all steps. On a handler each begins a new queue; on a step it appends to that step's queue:
/// `handler->MoveTo(door, up, 1)->Delay(2)->Disable(door)`. A step whose target is gone only takes its time.
///
/// The "To" steps start from what the target has when the step is made, except `RotateTo`; that and the "By" steps
/// start from what it has when their turn comes.
class ActionExtensions {
public:
    using Target = const Ref<SceneObject>&;
    using enum EasingType;

    virtual ActionLink AddAction(std::unique_ptr<Action> action) = 0;

    ActionLink Delay(float duration);
    ActionLink Destroy(Target target);
    ActionLink Disable(Target target);
    ActionLink Enable(Target target);

    ActionLink FadeTo(Target target, float targetAlpha, float duration, EasingType easing = LINEAR);
    /// Sets the alpha to `startAlpha` now.
    ActionLink FadeTo(Target target, float startAlpha, float targetAlpha, float duration, EasingType easing = LINEAR);

    /// Either callback may be empty. The eased progress is not clamped.
    ActionLink Func(Target target, Function<void(Target)> activationAction,
                    Function<void(Target, float)> updateAction = {}, float duration = 0, EasingType easing = LINEAR);
    /// A call that needs no target and takes no time.
    ActionLink Func(Function<void()> call);

    /// In the world.
    ActionLink MoveBy(Target target, Vec3 offset, float duration, EasingType easing = LINEAR);
    /// The anchored position of a rectangle, else the local position.
    ActionLink MoveTo(Target target, Vec3 targetPosition, float duration, EasingType easing = LINEAR);
    /// Puts the target at `startPosition` now.
    ActionLink MoveTo(Target target, Vec3 startPosition, Vec3 targetPosition, float duration,
                      EasingType easing = LINEAR);
    ActionLink JumpTo(Target target, Vec3 targetPosition, float height, float duration, EasingType easing = LINEAR);
    ActionLink JumpTo(Target target, Vec3 startPosition, Vec3 targetPosition, float height, float duration,
                      EasingType easing = LINEAR);
    ActionLink SizeTo(Target target, Vec2 targetSize, float duration, EasingType easing = LINEAR);

    ActionLink RotateBy(Target target, Vec3 eulerDegrees, float duration, EasingType easing = LINEAR);
    ActionLink RotateTo(Target target, Quat targetRot, float duration, EasingType easing = LINEAR);

    ActionLink ScaleTo(Target target, Vec3 targetScale, float duration, EasingType easing = LINEAR);
    ActionLink ScaleTo(Target target, Vec3 startScale, Vec3 targetScale, float duration, EasingType easing = LINEAR);
    ActionLink ScaleBy(Target target, Vec3 deltaScale, float duration, EasingType easing = LINEAR);

    /// Writes the running number and `suffix` into the target's text.
    ActionLink RollNumber(Target target, int startNumber, int targetNumber, std::string suffix, float duration,
                          EasingType easing = LINEAR);
    ActionLink RollNumber(int startNumber, int targetNumber, Function<void(int)> updateCallback, float duration,
                          EasingType easing = LINEAR);

protected:
    ~ActionExtensions() = default;

private:
    template<class Kind, class... Arguments>
    ActionLink Make(Target target, float duration, EasingType easing, Arguments&&... arguments);
};

} // namespace Tessaly

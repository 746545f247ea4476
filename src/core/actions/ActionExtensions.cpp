/*
 * Makes the steps that move, turn, scale, fade or otherwise change an object over time. The
 * factories all end in `Make`, which builds the step and passes it to `AddAction`; from then on
 * `Action::Tick` drives it, with `Activate` once per run and `UpdateAction` with the eased
 * progress. A start value handed over by a factory is fixed while the chain is being built,
 * whereas one read in `Activate` takes in what earlier steps did. Progress is applied to that
 * start, not to the current value, so the frame rate doesn't change where a step ends.
 */
#include "core/actions/ActionExtensions.h"

#include "core/actions/Action.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

namespace Tessaly {
namespace {

using Target = ActionExtensions::Target;

// The counterpart of `Place`: what it returns can be passed there unchanged. A rectangle gives x
// and y from its anchored position but z from its local one, as the anchored position has only two
// axes.
Vec3 PositionOf(Target object) {
    if (!object)
        return {};
    const Vec3 local = object->transform->LocalPosition();
    const RectTransform* rect = RectTransform::Of(*object);
    return rect ? Vec3{rect->AnchoredPosition().x, rect->AnchoredPosition().y, local.z} : local;
}

void Place(SceneObject& object, Vec3 position) {
    Transform& transform = *object.transform;
    if (RectTransform* rect = RectTransform::Of(object)) {
        // Depth is written first, together with the old x and y, so that the anchored position has
        // the last word on those two. If z is unchanged, the extra write is spared.
        if (transform.LocalPosition().z != position.z)
            transform.SetLocalPosition(transform.LocalPosition().WithZ(position.z));
        rect->SetAnchoredPosition(position.XY());
    } else {
        transform.SetLocalPosition(position);
    }
}

/// The alpha of whichever component of an object can fade. With none it is 0 and can't be set.
class Opacity {
public:
    explicit Opacity(Target object) {
        // The chain stops at the first component found, so at most one reference is set. An object
        // with both a `CanvasGroup` and a `Text` therefore fades by its group alone, and a graphic
        // other than text counts only if there is no mesh or sprite.
        if (object)
            (group = object->Get<CanvasGroup>()) || (graphic = object->Get<Text>()) ||
                (mesh = object->Get<MeshRenderer>()) || (sprite = object->Get<SpriteRenderer>()) ||
                (graphic = object->Get<Graphic>());
    }

    float Get() const {
        if (group)
            return group->alpha;
        if (mesh)
            return mesh->Own()->Get<Color>(colorProperty).a;
        return sprite ? sprite->color.a : graphic ? graphic->GetColor().a : 0;
    }

    // A mesh has its alpha inside a material colour, so the colour is read back and only its alpha
    // replaced; red, green and blue stay as they are.
    void Set(float alpha) const {
        if (group)
            group->alpha = alpha;
        else if (mesh)
            mesh->Own()->Set(colorProperty, mesh->Own()->Get<Color>(colorProperty).WithAlpha(alpha));
        else if (sprite)
            sprite->color.a = alpha;
        else if (graphic)
            graphic->SetAlpha(alpha);
    }

private:
    static constexpr std::string_view colorProperty = "_Color";

    Ref<CanvasGroup> group;
    Ref<MeshRenderer> mesh;
    Ref<SpriteRenderer> sprite;
    Ref<Graphic> graphic;
};

// Needs no code of its own: it is made without a target, so `Tick` skips both callbacks and only
// counts the time.
class ActionDelay final : public Action {};

// Acts in `Activate`, so the object goes on the step's first tick. `Tick` then checks the target
// again before it goes on.
class ActionDestroy final : public Action {
    void Activate() override { target->Destroy(); }
};

class ActionDisable final : public Action {
    void Activate() override { target->SetActive(false); }
};

class ActionEnable final : public Action {
    void Activate() override { target->SetActive(true); }
};

// Keeps the component that was found when the step was made; one added to the object later isn't
// noticed.
class ActionFadeTo final : public Action {
public:
    ActionFadeTo(Opacity opacity, float startAlpha, float targetAlpha)
        : opacity(std::move(opacity)), startAlpha(startAlpha), targetAlpha(targetAlpha) {}

private:
    void UpdateAction(float t) override { opacity.Set(Lerp(startAlpha, targetAlpha, t)); }

    Opacity opacity;
    float startAlpha, targetAlpha;
};

class ActionFunc final : public Action {
public:
    ActionFunc(Function<void(Target)> activationAction, Function<void(Target, float)> updateAction)
        : activationAction(std::move(activationAction)), updateAction(std::move(updateAction)) {}

private:
    // So the callbacks also run when the target is empty or gone, and have to check the one they
    // are given.
    bool NeedsTarget() const override { return false; }
    void Activate() override {
        if (activationAction)
            activationAction(target);
    }
    void UpdateAction(float t) override {
        if (updateAction)
            updateAction(target, t);
    }

    Function<void(Target)> activationAction;
    Function<void(Target, float)> updateAction;
};

class ActionMoveBy final : public Action {
public:
    explicit ActionMoveBy(Vec3 deltaPos) : deltaPos(deltaPos) {}

private:
    // Read when the step's turn comes, so moves in a chain add up. In a repeating queue each run
    // starts where the last ended: an offset of 2 leads to 2, 4, 6.
    void Activate() override { startPos = target->transform->Position(); }
    void UpdateAction(float t) override { target->transform->SetPosition(Lerp(startPos, startPos + deltaPos, t)); }

    Vec3 startPos, deltaPos;
};

// Both ends are fixed, so in a repeating queue each run jumps back to `startPos` and covers the
// same way again.
class ActionMoveTo final : public Action {
public:
    ActionMoveTo(Vec3 startPos, Vec3 targetPos) : startPos(startPos), targetPos(targetPos) {}

private:
    void UpdateAction(float t) override { Place(*target, Lerp(startPos, targetPos, t)); }

    Vec3 startPos, targetPos;
};

class ActionJumpTo final : public Action {
public:
    ActionJumpTo(Vec3 startPos, Vec3 targetPos, float height)
        : startPos(startPos), targetPos(targetPos), height(height) {}

private:
    void UpdateAction(float t) override {
        // The fraction keeps the arc above the path when the easing overshoots: at t = 1.25 it is
        // 0.25, a new small hop, where 1.25 itself would give a negative height.
        const float along = std::fmod(t, 1.0f);
        // The parabola is 0 at both ends and reaches `height` in the middle: for a height of 2, t
        // = 0.25 gives 4 * 2 * 0.25 * 0.75 = 1.5 and t = 0.5 gives 2. The path is unclamped, so an
        // overshooting easing carries the object past its target.
        Place(*target, LerpUnclamped(startPos, targetPos, t) + Vec3::up * (4 * height * along * (1 - along)));
    }

    Vec3 startPos, targetPos;
    float height;
};

class ActionSizeTo final : public Action {
public:
    // The size is read from the member, as `rect` has been moved from by then. This relies on
    // `rectTransform` being declared before `startSize`, since members are initialised in the
    // order of their declaration.
    ActionSizeTo(Ref<RectTransform> rect, Vec2 targetSize)
        : rectTransform(std::move(rect)), startSize(rectTransform ? rectTransform->Size() : Vec2{}),
          targetSize(targetSize) {}

private:
    void UpdateAction(float t) override {
        // An object without a rectangle is left alone, but the step still takes its time.
        if (!rectTransform)
            return;
        const Vec2 size = Lerp(startSize, targetSize, t);
        rectTransform->SetSize(Axis::Horizontal, size.x);
        rectTransform->SetSize(Axis::Vertical, size.y);
    }

    Ref<RectTransform> rectTransform;
    Vec2 startSize, targetSize;
};

class ActionRotateBy final : public Action {
public:
    explicit ActionRotateBy(Vec3 rotateBy) : rotateBy(rotateBy) {}

private:
    void Activate() override {
        startRot = target->transform->Rotation();
        // Only the final orientation is kept, not the number of turns: 450 degrees about an axis
        // ends like 90, and 360 ends where it began.
        targetRot = Quat::FromEuler(startRot.Euler() + rotateBy);
    }
    void UpdateAction(float t) override { target->transform->SetRotation(Lerp(startRot, targetRot, t)); }

    Quat startRot, targetRot;
    Vec3 rotateBy;
};

class ActionRotateTo final : public Action {
public:
    explicit ActionRotateTo(Quat targetRot) : targetRot(targetRot) {}

private:
    void Activate() override { startRot = target->transform->Rotation(); }
    // Spherical interpolation turns at an even speed when the easing is linear.
    void UpdateAction(float t) override { target->transform->SetRotation(Slerp(startRot, targetRot, t)); }

    Quat startRot, targetRot;
};

class ActionScaleTo final : public Action {
public:
    ActionScaleTo(Vec3 startScale, Vec3 targetScale) : startScale(startScale), targetScale(targetScale) {}

private:
    void UpdateAction(float t) override { target->transform->SetLocalScale(Lerp(startScale, targetScale, t)); }

    Vec3 startScale, targetScale;
};

// The delta is added, not multiplied: from a scale of 1, a delta of 0.5 leads to 1.5, and a second
// run to 2.
class ActionScaleBy final : public Action {
public:
    explicit ActionScaleBy(Vec3 deltaScale) : deltaScale(deltaScale) {}

private:
    void Activate() override { startScale = target->transform->LocalScale(); }
    void UpdateAction(float t) override {
        target->transform->SetLocalScale(Lerp(startScale, startScale + deltaScale, t));
    }

    Vec3 startScale, deltaScale;
};

class ActionRollNumber final : public Action {
public:
    ActionRollNumber(int startNumber, int targetNumber, Function<void(int)> updateCallback)
        : startNumber(startNumber), targetNumber(targetNumber), updateCallback(std::move(updateCallback)) {}

private:
    // The number goes to the callback alone, so the step has to run without a target.
    bool NeedsTarget() const override { return false; }
    void UpdateAction(float t) override {
        // In double precision, or a large balance would end beside its target.
        if (updateCallback)
            updateCallback(static_cast<int>(std::lerp(startNumber, targetNumber, double{Clamp01(t)})));
    }

    // A double holds every 32-bit int exactly, a float only those up to 16777216.
    double startNumber, targetNumber;
    Function<void(int)> updateCallback;
};

} // namespace

// `Kind` is one of the classes above, and `arguments` go to its constructor. The template can stay
// in here because those classes are known nowhere else.
template<class Kind, class... Arguments>
ActionLink ActionExtensions::Make(Target target, float duration, EasingType easing, Arguments&&... arguments) {
    auto action = std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
    // The common fields are filled in before `AddAction`, which takes over ownership of the step.
    action->target = target;
    action->duration = duration;
    action->easingType = easing;
    return AddAction(std::move(action));
}

ActionLink ActionExtensions::Delay(float duration) {
    return Make<ActionDelay>({}, duration, LINEAR);
}

ActionLink ActionExtensions::Destroy(Target target) {
    return Make<ActionDestroy>(target, 0, LINEAR);
}

ActionLink ActionExtensions::Disable(Target target) {
    return Make<ActionDisable>(target, 0, LINEAR);
}

ActionLink ActionExtensions::Enable(Target target) {
    return Make<ActionEnable>(target, 0, LINEAR);
}

ActionLink ActionExtensions::FadeTo(Target target, float targetAlpha, float duration, EasingType easing) {
    // Looked up and read now, not when the step's turn comes: on an opaque object, a fade to 0
    // followed by this fade to 1 has both steps start from 1.
    const Opacity opacity(target);
    return Make<ActionFadeTo>(target, duration, easing, opacity, opacity.Get(), targetAlpha);
}

ActionLink ActionExtensions::FadeTo(Target target, float startAlpha, float targetAlpha, float duration,
                                    EasingType easing) {
    const Opacity opacity(target);
    // Happens at once, even if the step is appended behind others that have yet to run.
    opacity.Set(startAlpha);
    return Make<ActionFadeTo>(target, duration, easing, opacity, startAlpha, targetAlpha);
}

ActionLink ActionExtensions::Func(Target target, Function<void(Target)> activationAction,
                                  Function<void(Target, float)> updateAction, float duration, EasingType easing) {
    return Make<ActionFunc>(target, duration, easing, std::move(activationAction), std::move(updateAction));
}

ActionLink ActionExtensions::Func(Function<void()> call) {
    // `call` must not be empty: the lambda around it never is, so the check in `ActionFunc` can't
    // catch that.
    return Func({}, [call = std::move(call)](Target) { call(); });
}

ActionLink ActionExtensions::MoveBy(Target target, Vec3 offset, float duration, EasingType easing) {
    return Make<ActionMoveBy>(target, duration, easing, offset);
}

ActionLink ActionExtensions::MoveTo(Target target, Vec3 targetPosition, float duration, EasingType easing) {
    return Make<ActionMoveTo>(target, duration, easing, PositionOf(target), targetPosition);
}

ActionLink ActionExtensions::MoveTo(Target target, Vec3 startPosition, Vec3 targetPosition, float duration,
                                    EasingType easing) {
    // The target shows up at its start without waiting for the first tick or for earlier steps.
    if (target)
        Place(*target, startPosition);
    return Make<ActionMoveTo>(target, duration, easing, startPosition, targetPosition);
}

ActionLink ActionExtensions::JumpTo(Target target, Vec3 targetPosition, float height, float duration,
                                    EasingType easing) {
    return JumpTo(target, PositionOf(target), targetPosition, height, duration, easing);
}

ActionLink ActionExtensions::JumpTo(Target target, Vec3 startPosition, Vec3 targetPosition, float height,
                                    float duration, EasingType easing) {
    // Unlike `MoveTo`, this doesn't place the target now; it appears at `startPosition` on the
    // step's first tick.
    return Make<ActionJumpTo>(target, duration, easing, startPosition, targetPosition, height);
}

ActionLink ActionExtensions::SizeTo(Target target, Vec2 targetSize, float duration, EasingType easing) {
    return Make<ActionSizeTo>(target, duration, easing, target ? RectTransform::Of(*target) : nullptr, targetSize);
}

ActionLink ActionExtensions::RotateBy(Target target, Vec3 eulerDegrees, float duration, EasingType easing) {
    return Make<ActionRotateBy>(target, duration, easing, eulerDegrees);
}

ActionLink ActionExtensions::RotateTo(Target target, Quat targetRot, float duration, EasingType easing) {
    return Make<ActionRotateTo>(target, duration, easing, targetRot);
}

ActionLink ActionExtensions::ScaleTo(Target target, Vec3 targetScale, float duration, EasingType easing) {
    // Without a target the start scale is only a filler, as `Tick` never applies it.
    return ScaleTo(target, target ? target->transform->LocalScale() : Vec3::one, targetScale, duration, easing);
}

ActionLink ActionExtensions::ScaleTo(Target target, Vec3 startScale, Vec3 targetScale, float duration,
                                     EasingType easing) {
    return Make<ActionScaleTo>(target, duration, easing, startScale, targetScale);
}

ActionLink ActionExtensions::ScaleBy(Target target, Vec3 deltaScale, float duration, EasingType easing) {
    return Make<ActionScaleBy>(target, duration, easing, deltaScale);
}

ActionLink ActionExtensions::RollNumber(Target target, int startNumber, int targetNumber, std::string suffix,
                                        float duration, EasingType easing) {
    // The text is looked up once, here, and checked again at each number, so a label that
    // disappears midway is simply no longer written to.
    const auto show = [label = target ? target->Get<Text>() : nullptr, suffix = std::move(suffix)](int number) {
        if (label)
            label->SetText(std::to_string(number) + suffix);
    };
    return RollNumber(startNumber, targetNumber, show, duration, easing);
}

ActionLink ActionExtensions::RollNumber(int startNumber, int targetNumber, Function<void(int)> updateCallback,
                                        float duration, EasingType easing) {
    return Make<ActionRollNumber>({}, duration, easing, startNumber, targetNumber, std::move(updateCallback));
}

} // namespace Tessaly

#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// Lets one transform, or each of a list, bob up and down while it is enabled.
class FloatAnimation : public Component {
public:
    struct AnimationTransform {
        Ref<Transform> AnimationRoot;
        Vec3 AnimationRootOrigin;

        static void Describe(Description<AnimationTransform>& d);
    };

    /// Bobs only while `animations` is empty.
    Ref<Transform> animationRoot;
    std::vector<AnimationTransform> animations;
    float animationAmount = 2;
    float animationSpeed = 1;

    static void Describe(Description<FloatAnimation>& d);

    /// Puts the entries of `animations` at their parents' origins.
    void ResetPositions();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    template<class F>
    void ForEachAnimated(F visit);

    Vec3 animationRootOrigin;
};

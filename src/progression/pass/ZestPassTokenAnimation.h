#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class FreeTokenCounter;
class TokenAnimationTarget;

/// Flies in the pass tokens that the player has won since they were last shown. Each is shown once.
class ZestPassTokenAnimation : public Component {
public:
    static void Describe(Description<ZestPassTokenAnimation>& d);

    void OnStart() override;
    void OnEnable() override;

    /// From its own place; after a moment, and behind no popup, if `delayed`.
    void StartTokenAnimation(bool delayed);
    void FlyTokens(Vec3 from);

private:
    Routine StartLater();

    Ref<SceneObject> tokenTemplate;
    Ref<SceneObject> tokenEffectParent;
    Ref<SceneObject> endTarget;
    Ref<TokenAnimationTarget> animationTarget;
    /// May be missing.
    Ref<FreeTokenCounter> freeTokenCounter;
    float tokenAnimationDelay = 0.8f;
    /// It belongs to the home screen: what a race has won comes behind its trophies.
    bool followsTrophies = false;
};

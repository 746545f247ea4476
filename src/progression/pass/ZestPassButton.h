#pragma once

#include "progression/pass/TokenAnimationTarget.h"

/// The home screen's way to the season pass. It shows while there is one, and tells when something can be claimed.
class ZestPassButton : public TokenAnimationTarget {
public:
    static void Describe(Description<ZestPassButton>& d);

    void OnCreate() override;
    void OnEnable() override { InitializeTokens(); }
    /// A tier that tokens are still flying to doesn't count yet.
    void UpdateTokens(int tokens) override;

private:
    void InitializeTokens();

    /// Shown while something can be claimed.
    Ref<SceneObject> claimBackground;
};

#pragma once

#include "engine/scene/Component.h"

/// Lets its popup spring up along one of the manager's curves, in place of the plain zoom.
class PopupAnimator : public Component {
public:
    static void Describe(Description<PopupAnimator>& d);

    void OnEnable() override;
    void OnFrame() override;

    /// What is for sale has a livelier curve.
    bool isShopItem = false;

private:
    float curveTime = 0;
};

#pragma once

#include "engine/scene/Component.h"

/// The dot that tells of invitations which wait for the player.
class UIIndicatorHelper : public Component {
public:
    static void Describe(Description<UIIndicatorHelper>& d);

    void OnEnable() override;

private:
    Ref<SceneObject> displayRoot;
};

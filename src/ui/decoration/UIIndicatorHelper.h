#pragma once

#include "engine/scene/Component.h"

/// The dot that tells of friends and teams who wait for the player's answer.
class UIIndicatorHelper : public Component {
public:
    static void Describe(Description<UIIndicatorHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Check();
    void Disable();

    Ref<SceneObject> displayRoot;
};

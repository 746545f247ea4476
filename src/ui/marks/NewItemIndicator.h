#pragma once

#include "engine/scene/Component.h"

/// Shows a mark while the screen that the `MenuLink` beside it leads to lists something new.
class NewItemIndicator : public Component {
public:
    static void Describe(Description<NewItemIndicator>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();

    Ref<SceneObject> mark;
};

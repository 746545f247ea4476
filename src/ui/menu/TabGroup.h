#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

#include <vector>

/// One button of a `TabGroup`, on an object with a `Button`.
class TabButton : public Component {
public:
    static void Describe(Description<TabButton>& d);

    /// Takes the place of what a click did before.
    void Initialize(Function<void()> onClick);
    void Select(bool isSelected);
    void SetInteractable(bool interactable);

private:
    /// Shown while it is selected. Each may be missing.
    Ref<SceneObject> selectedImageContainer, selectedTabContainer;
};

/// A strip of buttons of which one is selected: the first, whenever the strip appears. Screens derive theirs from it.
class TabGroup : public Component {
public:
    static void Describe(Description<TabGroup>& d);

    void OnEnable() override;
    virtual void SelectTab(int index);
    void SetTabsInteractable(bool interactable);

    std::vector<Ref<TabButton>> buttons;
};

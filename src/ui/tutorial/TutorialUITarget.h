#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

#include <string>

class AnimatedButton;
class RectTransform;

/// Marks what a tutorial's step points at, and tells the step when it is pressed. In content: {"elementID"}.
class TutorialUITarget : public Component {
public:
    static void Describe(Description<TutorialUITarget>& d);
    /// The first with this id that is active and on the screen.
    static Ref<TutorialUITarget> Find(const std::string& id);

    /// Runs at the button's next click, once. An empty one takes back what was set.
    void SetInteractAction(Function<void()> action);
    void Interact();

    void OnCreate() override;

    std::string elementID;
    /// Both are the object's own unless given. Without a button the step ends in some other way.
    Ref<RectTransform> rect;
    Ref<AnimatedButton> activateButton;

private:
    Function<void()> interactAction;
};

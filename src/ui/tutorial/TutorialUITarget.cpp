/*
 * Finds a tutorial's target by its id and passes one press of its button on to a stored action.
 * SetInteractAction stores the action and listens to the button; Interact takes the action out,
 * stops listening and runs it.
 */
#include "ui/tutorial/TutorialUITarget.h"

#include "core/widgets/AnimatedButton.h"
#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/interface/Ui.h"
#include "engine/scene/Scenes.h"

void TutorialUITarget::Describe(Description<TutorialUITarget>& d) {
    d.Field("elementID", &TutorialUITarget::elementID);
    d.Field("rect", &TutorialUITarget::rect);
    d.Field("activateButton", &TutorialUITarget::activateButton);
}

Ref<TutorialUITarget> TutorialUITarget::Find(const std::string& id) {
    // Bars that are put away stay active, beyond the screen's edge.
    const Rect screen = Rect::Between({}, Screen::Size());
    // Only the centre of the rectangle is tested, so a target that is partly cut off still counts.
    for (const Ref<TutorialUITarget>& target : Scenes::FindAll<TutorialUITarget>())
        if (target->elementID == id && target->Enabled() && screen.Contains(Ui::ScreenCentre(*target->rect)))
            return target;
    return {};
}

void TutorialUITarget::OnCreate() {
    if (!rect)
        rect = Get<RectTransform>();
    if (!activateButton)
        activateButton = Get<AnimatedButton>();
}

void TutorialUITarget::SetInteractAction(Function<void()> action) {
    interactAction = std::move(action);
    if (!activateButton)
        return;
    // Removed before it is added, so that a second action doesn't leave Interact subscribed twice.
    activateButton->clicked.Remove(this, &TutorialUITarget::Interact);
    if (interactAction)
        activateButton->clicked.Add(this, &TutorialUITarget::Interact);
}

void TutorialUITarget::Interact() {
    // Taken out and cleared before it runs: an action may set the next one on this same target,
    // and clearing afterwards would wipe that.
    const Function<void()> action = std::move(interactAction);
    SetInteractAction(nullptr);
    if (action)
        action();
}

#include "ui/menu/TabGroup.h"

#include "engine/describe/Description.h"
#include "engine/interface/controls/Button.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

void TabButton::Describe(Description<TabButton>& d) {
    d.Field("selectedImageContainer", &TabButton::selectedImageContainer);
    d.Field("selectedTabContainer", &TabButton::selectedTabContainer);
}

void TabButton::Initialize(Function<void()> onClick) {
    Event<>& clicked = Get<Button>()->clicked;
    clicked.Clear();
    clicked.Add(this, std::move(onClick));
}

void TabButton::Select(bool isSelected) {
    for (const Ref<SceneObject>& look : {selectedImageContainer, selectedTabContainer})
        if (look)
            look->SetActive(isSelected);
}

void TabButton::SetInteractable(bool interactable) {
    Get<Button>()->SetInteractable(interactable);
}

void TabGroup::Describe(Description<TabGroup>& d) {
    d.Field("buttons", &TabGroup::buttons);
    d.Method("SelectTab", &TabGroup::SelectTab);
}

void TabGroup::OnEnable() {
    for (const Ref<TabButton>& button : buttons) {
        const auto index = static_cast<int>(std::ranges::find(buttons, button) - buttons.begin());
        button->Initialize([self = Ref(this), index] { self->SelectTab(index); });
    }
    SelectTab(0);
}

void TabGroup::SelectTab(int index) {
    const Ref<TabButton> chosen = index >= 0 && index < std::ssize(buttons) ? buttons[index] : nullptr;
    for (const Ref<TabButton>& button : buttons)
        button->Select(button == chosen);
}

void TabGroup::SetTabsInteractable(bool interactable) {
    for (const Ref<TabButton>& button : buttons)
        button->SetInteractable(interactable);
}

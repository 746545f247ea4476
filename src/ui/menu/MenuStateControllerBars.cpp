// How `MenuStateController` moves the top bar and the tabs. Each part runs on the action handler of its parent.

#include "core/actions/ActionHandler.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/TabController.h"

using enum Tessaly::EasingType;

namespace {

constexpr Vec3 hiddenWindowPosition{0, 100, 0};
constexpr Vec3 hiddenTabsPosition{0, -150, 0};

} // namespace

void MenuStateController::GatherBarButtons() {
    for (const Ref<SceneObject>& bar : {topBarWindow, menuTabs->object})
        for (const Ref<AnimatedButton>& button : bar->AllInChildren<AnimatedButton>(Inactive::Include))
            barButtons.push_back(button);
}

void MenuStateController::SetBarButtonsInteractable(bool interactable) {
    for (const Ref<AnimatedButton>& button : barButtons)
        button->SetInteractable(interactable);
}

void MenuStateController::ShowBars(MenuStateType type) {
    using enum MenuStateType;
    if (type == WINDOW || type == NO_NAV)
        ShowTopBarWindow();
    else
        HideTopBarWindow();

    if (type == TAB_MENU)
        ShowMainTab();
    else if (previousMenuState.empty())
        HideMainTabImmediate();
    else
        HideMainTab();

    if (type == NO_TOP_BAR) {
        HideTopBarCurrencies();
        return;
    }
    ShowTopBarCurrencies();
    ToggleCurrencyShopLinks(type == TAB_MENU || type == WINDOW);
}

Tessaly::ActionHandler& MenuStateController::RestartedActionsOf(const SceneObject& barPart) {
    Tessaly::ActionHandler& actions = *barPart.Parent()->Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    return actions;
}

void MenuStateController::ShowTopBarWindow() {
    topBarWindow->SetActive(true);
    RestartedActionsOf(*topBarWindow).MoveTo(topBarWindow, Vec3::zero, animationLength, SINE_OUT);
}

void MenuStateController::HideTopBarWindow() {
    RestartedActionsOf(*topBarWindow)
        .MoveTo(topBarWindow, hiddenWindowPosition, animationLength, SINE_OUT)
        ->Disable(topBarWindow);
}

void MenuStateController::ShowTopBarCurrencies() {
    topBarCurrencies->blocksPointer = true;
    RestartedActionsOf(*topBarCurrencies->object).FadeTo(topBarCurrencies->object, 1, animationLength, SINE_OUT);
}

void MenuStateController::HideTopBarCurrencies() {
    topBarCurrencies->blocksPointer = false;
    RestartedActionsOf(*topBarCurrencies->object).FadeTo(topBarCurrencies->object, 0, animationLength, SINE_OUT);
}

void MenuStateController::ToggleCurrencyShopLinks(bool active) {
    for (const Ref<SceneObject>& link : currencyMenuLinks)
        link->SetActive(active);
}

void MenuStateController::ShowMainTab() {
    menuTabs->object->SetActive(true);
    if (!std::exchange(tabActive, true))
        RestartedActionsOf(*menuTabs->object).MoveTo(menuTabs->object, Vec3::zero, animationLength, SINE_OUT);
}

void MenuStateController::HideMainTab() {
    if (std::exchange(tabActive, false))
        RestartedActionsOf(*menuTabs->object)
            .MoveTo(menuTabs->object, hiddenTabsPosition, animationLength, SINE_OUT)
            ->Disable(menuTabs->object);
}

void MenuStateController::HideMainTabImmediate() {
    tabActive = false;
    RestartedActionsOf(*menuTabs->object);
    menuTabs->Get<RectTransform>()->SetAnchoredPosition({hiddenTabsPosition.x, hiddenTabsPosition.y});
    menuTabs->object->SetActive(false);
}

#include "ui/menu/TabController.h"

#include "engine/describe/Description.h"
#include "engine/interface/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/OnlineRequirement.h"

#include <algorithm>

namespace {

bool Lists(const TabItemController& tab, const std::string& menuState) {
    return std::ranges::find(tab.menuStates, menuState) != tab.menuStates.end();
}

} // namespace

void TabItemController::Describe(Description<TabItemController>& d) {
    d.Field("unselected", &TabItemController::unselected, Mark::Required);
    d.Field("selected", &TabItemController::selected, Mark::Required);
    d.Field("indicator", &TabItemController::indicator);
    d.Field("menuStates", &TabItemController::menuStates);
    d.Field("RequireBackendLogin", &TabItemController::RequireBackendLogin);
    d.Field("newItemIndicator", &TabItemController::newItemIndicator, Mark::Required);
    d.Field("selectedNewItemIndicatorScale", &TabItemController::selectedNewItemIndicatorScale);
    d.Field("newItemIndicatorOriginalScale", &TabItemController::newItemIndicatorOriginalScale);
    d.Method("OnButtonPressed", &TabItemController::OnButtonPressed);
}

void TabItemController::OnButtonPressed() {
    if (!RequireBackendLogin || RequireBackend())
        InParents<TabController>()->OnTabButton(this);
}

void TabItemController::SetSelected(bool isSelected) {
    constexpr float selectedLift = 16;
    unselected->SetActive(!isSelected);
    selected->SetActive(isSelected);
    newItemIndicator->transform->SetLocalScale(isSelected ? selectedNewItemIndicatorScale
                                                          : newItemIndicatorOriginalScale);
    if (indicator)
        indicator->SetAnchoredPosition({indicator->AnchoredPosition().x, isSelected ? selectedLift : 0});
}

void TabItemController::SetNewIndicator(int count) {
    newItemIndicator->SetActive(count > 0);
}

std::string TabItemController::LinkTarget() const {
    return Get<MenuLink>()->menuState;
}

void TabController::OnCreate() {
    instance = this;
    tabItems = AllInChildren<TabItemController>();
    if (!tabItems.empty())
        UpdateSelected(tabItems.front(), false);
}

void TabController::UpdateSelected(const Ref<TabItemController>& tab, bool sendEvent) {
    int index = 0;
    for (int each = 0; each < std::ssize(tabItems); ++each) {
        tabItems[each]->SetSelected(tabItems[each] == tab);
        if (tabItems[each] == tab)
            index = each;
    }
    selectedTab = tab->LinkTarget();
    if (sendEvent)
        OnTabSelected.Raise(index, tabItems.at(index));
}

void TabController::UpdateSelected(const std::string& menuState) {
    if (IsTabItem(menuState))
        for (const Ref<TabItemController>& tab : tabItems)
            tab->SetSelected(Lists(*tab, menuState));
}

bool TabController::IsTabItem(const std::string& menuState) const {
    return std::ranges::any_of(tabItems, [&](const Ref<TabItemController>& tab) { return Lists(*tab, menuState); });
}

void TabController::UpdateCategoryIndicators(int skin, int headwear, int accessory, int upperBody, int lowerBody) {
    const std::pair<std::string_view, int> counts[] = {{"SKIN", skin},
                                                       {"HEADWEAR", headwear},
                                                       {"ACCESSORY", accessory},
                                                       {"UPPER_BODY", upperBody},
                                                       {"LOWER_BODY", lowerBody}};
    for (const Ref<TabItemController>& tab : tabItems)
        for (const auto& [category, count] : counts)
            if (tab->LinkTarget() == category)
                tab->SetNewIndicator(count);
}

std::vector<std::string> TabController::TabCategories() const {
    std::vector<std::string> targets;
    for (const Ref<TabItemController>& tab : tabItems)
        targets.push_back(tab->LinkTarget());
    return targets;
}

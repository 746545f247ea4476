#pragma once

#include "engine/base/Event.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class RectTransform;

/// One tab of a `TabController`. The `MenuLink` beside it says where it leads.
class TabItemController : public Component {
public:
    static void Describe(Description<TabItemController>& d);

    void OnButtonPressed();
    void SetSelected(bool isSelected);
    void SetNewIndicator(int count);
    std::string LinkTarget() const;

    /// The screens in which it counts as selected.
    std::vector<std::string> menuStates;
    bool RequireBackendLogin = false;

private:
    Ref<SceneObject> unselected, selected;
    /// Raised while the tab is selected. It may be missing.
    Ref<RectTransform> indicator;
    Ref<SceneObject> newItemIndicator;
    Vec3 selectedNewItemIndicatorScale{1.2f, 1.2f, 1};
    Vec3 newItemIndicatorOriginalScale = Vec3::one;
};

/// A bar of the active tabs below it: it marks the selected one, and tells of presses.
class TabController : public Component {
public:
    /// The bar that was made last.
    static const Ref<TabController>& Instance() { return instance; }

    void OnCreate() override;

    void UpdateSelected(const Ref<TabItemController>& tab, bool sendEvent);
    /// Marks the tabs that list this screen. If none does, all stays as it is.
    void UpdateSelected(const std::string& menuState);
    void OnTabButton(const Ref<TabItemController>& tab) { UpdateSelected(tab, true); }
    void SelectFirstTab() { OnTabButton(tabItems.at(0)); }
    bool IsTabItem(const std::string& menuState) const;
    /// For the tabs of the driver's wardrobe: how many new things each holds.
    void UpdateCategoryIndicators(int skin, int headwear, int accessory, int upperBody, int lowerBody);

    /// The link target of the tab that was pressed last, and those of all tabs.
    const std::string& SelectedTab() const { return selectedTab; }
    std::vector<std::string> TabCategories() const;

    Event<int, Ref<TabItemController>> OnTabSelected;

private:
    static inline Ref<TabController> instance;

    std::vector<Ref<TabItemController>> tabItems;
    std::string selectedTab;
};

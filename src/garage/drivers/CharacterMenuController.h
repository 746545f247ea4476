#pragma once

#include "engine/scene/Component.h"

#include <vector>

class CharacterCustomizationDef;
class GarageCard;
class PurchaseSkinHelper;
class ScrollView;
class SlotContainer;
class TabController;
class TabItemController;
class Text;

/// The screen on which the driver is dressed: a click puts on what the player owns, and tries on anything else.
class CharacterMenuController : public Component {
public:
    static void Describe(Description<CharacterMenuController>& d);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OpenEmoteSelector();

private:
    using Item = Ref<CharacterCustomizationDef>;

    struct ItemButton {
        Ref<GarageCard> card;
        Item item;
    };

    void OnTabSelected(int, Ref<TabItemController>);
    void LoadContent(std::string_view tab);
    void AddContainer(const std::vector<Item>& items, const std::string& headerKey);
    void Pick(const Item& item);
    void RefreshCurrent();
    void ShowNoteOn(const Item& item) const;
    void RefreshEquipped() const;
    void RefreshMarks();

    Ref<TabController> tabController;
    Ref<ScrollView> scrollRect;
    Ref<SceneObject> contentRoot;
    Ref<GarageCard> itemButtonTemplate;
    Ref<SlotContainer> slotContainerTemplate;
    /// Tells why the item that was clicked can't be kept, or can't be seen.
    Ref<SceneObject> note;
    Ref<Text> noteTitle, noteWords;
    Ref<PurchaseSkinHelper> purchaseSkinHelper;

    std::vector<ItemButton> charItemButtons;
    bool hasStarted = false;
};

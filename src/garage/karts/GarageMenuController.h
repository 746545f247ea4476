#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "garage/panels/GarageTabGroup.h"

#include <string>
#include <vector>

class GarageCard;
class KartDef;
class KartPanelController;
class KartSkinMenuController;
class MenuLink;
class UpgradeMenuController;

/// The garage's screen: the list of all karts, and beside it the tabs of the shown kart's parts and looks.
class GarageMenuController : public Component {
public:
    /// Tells the id of the kart that is now shown, which may be a locked one.
    static inline Event<std::string> OnSelectedKartChanged;
    /// A kart to select when the list is next built and it is unlocked.
    static inline std::string kartToBeSelected;

    static void Describe(Description<GarageMenuController>& d);
    /// Offers the kart's last blueprint.
    static void ShowUnlockKartPopup(const std::string& kartID);

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    /// On to the race, unless the shown kart isn't the player's.
    void OnSelectButton();
    /// Empty for an unknown kart.
    Ref<GarageCard> GetKartItem(std::string_view kartID) const;

private:
    void InitKarts();
    void OnKartClicked(const KartDef& kart);
    void RefreshMarks();
    void UpdateSelected(const KartDef& kart);
    void OnTabSelected(GarageTabGroup::Tab tab);
    void OnBackendUpdate();
    Routine OfferLastBlueprint();

    Ref<GarageCard> kartItemTemplate;
    Ref<SceneObject> kartList, kartSelectRoot;
    Ref<KartPanelController> kartPanel;
    Ref<KartSkinMenuController> skinMenu;
    Ref<UpgradeMenuController> partsMenu;
    Ref<GarageTabGroup> tabs;
    /// What makes room for the decal editor, and for a trail.
    std::vector<Ref<SceneObject>> Views;
    Ref<MenuLink> onward;
    Ref<SceneObject> lockIcon;
    Ref<SceneObject> kartsMark, paintJobsMark, trailsMark, decalsMark;

    std::vector<Ref<GarageCard>> buttons;
};

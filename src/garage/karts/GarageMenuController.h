#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "kart/data/KartUpgradeType.h"

#include <string>
#include <vector>

class GarageCard;
class Image;
class KartDef;
class KartSkinMenuController;
class Text;
class Toggle;

/// Tells the name of a kart and what it is good at.
class KartPanelController : public Component {
public:
    struct StatBar {
        static void Describe(Description<StatBar>& d);

        KartUpgradeType stat{};
        Ref<Image> bar;
    };

    static void Describe(Description<KartPanelController>& d);

    void SetKart(const KartDef& kart) const;

private:
    Ref<Text> kartName, description;
    std::vector<StatBar> statBars;
};

/// The garage's screen: the list of all karts, and beside it the tabs of the shown kart's looks.
class GarageMenuController : public Component {
public:
    /// Tells the id of the kart that is now shown, which may be a locked one.
    static inline Event<std::string> OnSelectedKartChanged;
    /// A kart to select when the list is next built and it is unlocked.
    static inline std::string kartToBeSelected;

    static void Describe(Description<GarageMenuController>& d);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Empty for an unknown kart.
    Ref<GarageCard> GetKartItem(std::string_view kartID) const;

private:
    void InitKarts();
    void OnKartClicked(const KartDef& kart);
    void RefreshMarks();
    void UpdateSelected(const KartDef& kart);
    void OnTabChanged(bool isOn);

    Ref<GarageCard> kartItemTemplate;
    Ref<SceneObject> kartList, kartSelectRoot;
    Ref<KartPanelController> kartPanel;
    Ref<KartSkinMenuController> skinMenu;
    Ref<Toggle> kartsTab, paintJobsTab, trailsTab, decalsTab;
    Ref<SceneObject> kartsMark, paintJobsMark, trailsMark, decalsMark;

    /// In the order of the kart manager's karts.
    std::vector<Ref<GarageCard>> buttons;
};

#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>

class ScrollView;
class Text;
class UpgradeButtonController;
struct BackendCar;

/// The garage's page of all parts, where the player fits them to the selected kart and buys their next levels. It
/// lives as long as the garage's screen shows, since the kart's slots lead to its popups from every page.
class UpgradeMenuController : public Component {
public:
    static constexpr std::size_t slotCount = 3;

    /// The part's name, and the coins and copies that its new level cost.
    static inline Event<std::string, int, int> OnPartUpgraded;
    /// A part was put on the selected kart or taken off.
    static inline Event<> OnPartEquipped;

    static void Describe(Description<UpgradeMenuController>& d);
    /// Empty until the garage has been shown.
    static const Ref<UpgradeMenuController>& Instance() { return instance; }

    void OnCreate() override { instance = this; }
    void OnEnable() override;
    void OnDisable() override;

    /// Whether the page is showing.
    bool IsShown() const;
    void SetActive(bool active, bool byPlayer);
    /// Opens the part's popup.
    void OnUpgradePartButton(const std::string& partName);
    /// A burst round the kart, under a banner that tells what has reached which level.
    void SpawnUpgradeEffect(const std::string& name, int level);

private:
    static inline Ref<UpgradeMenuController> instance;

    void InitUpgradeButtons();
    void AddButton(const std::string& partName);
    void SelectDisplayPart(const std::string& partName) const;
    void RefreshParts();
    void RefreshIndicators();

    void OnEquipPartButton(const std::string& partName);
    void OnSelectedPart(const std::string& partName);
    void OnEquipmentChanged();

    void BuyUpgrade(const std::string& partName);
    void CelebrateUpgrade(const std::string& partName);
    void ShowXpAnimation(const std::string& partName) const;
    Routine ShowBanner();
    Routine AnnounceKartLevel(BackendCar before);

    Ref<SceneObject> menuRoot;
    Ref<ScrollView> scrollView;
    RowPool tiles;
    Ref<SceneObject> upgradeEffectTemplate, xpParticleTemplate, xpParticleParent, xpTarget, banner;
    Ref<Text> bannerText;

    /// By the part's name. Empty until the page has been shown.
    std::map<std::string, Ref<UpgradeButtonController>> buttons;
    RoutineHandle showingBanner, announcingLevel;
};

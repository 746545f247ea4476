#pragma once

#include "core/SingletonBehaviour.h"
#include "kart/data/KartUpgradeType.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class KartCustomizationDef;
class KartDecalDef;
class KartDef;
class KartStatsDef;
class KartTrailDef;
struct SharedCarSkin;

/// The smallest and the largest value of one stat over all karts and levels.
struct StatValueRange {
    float Min = 0;
    float Max = 0;
};

/// Knows all karts and builds them for races and menus. It keeps the player's choice in the kart record of the user's
/// data, from which every device builds that player's kart.
class KartManager : public SingletonBehaviour<KartManager> {
public:
    static void Describe(Description<KartManager>& d);

    void OnEnable() override;
    void OnDisable() override;

    /// Read from the kart record on first use.
    int SelectedKartIndex();
    /// Doesn't write the record.
    void SetSelectedKartIndex(int index) { selectedKart = index; }
    void SelectKart(int index);
    /// For an unknown id, the kart that the record names.
    void SelectKart(std::string_view id);
    Ref<KartDef> GetSelectedKart();
    /// Selects a kart for one race, and puts the player's own aside.
    void LendKart(std::string_view id);
    /// Goes back to the kart that matchmaking has put aside, and away from one that is locked.
    void RestoreKart();

    // Indices are clamped, and an unknown id stands for the first kart.
    Ref<KartDef> GetKart(int index) const;
    int GetKart(std::string_view id) const;
    Ref<KartDef> GetKartDef(std::string_view id) const;
    /// A race kart: the shared body with this model in it.
    Ref<SceneObject> GetKartInstance(std::string_view id) const;
    /// A model that is only shown.
    Ref<SceneObject> GetVisualKartInstance(int index) const;

    /// The first kart that needs no blueprints.
    const std::string& GetDefaultKartID() const;
    /// 1 for a kart that the player has no record of.
    int GetKartLevel(std::string_view id) const;
    int GetSelectedKartLevel();

    std::vector<Ref<KartCustomizationDef>> GetAllCustomizationDefs() const;
    std::optional<SharedCarSkin> GetSharedCarSkin(std::string_view id) const;
    bool IsKartSkinIncludedInFTUE(std::string_view skinId) const;

    void RefreshStats();
    /// How full the bar of a stat is.
    float GetStatVisualT(KartUpgradeType type, float value) const;
    /// The number beside that bar.
    int GetKartStatDisplayValue(KartUpgradeType type, const KartStatsDef& stats, float t) const;
    int GetStatVisualDifference(KartUpgradeType type, const KartStatsDef& stats, float startT, float endT) const;

    Ref<SceneObject> sharedKart;
    std::vector<Ref<KartDef>> karts;
    /// The first stands for no trail.
    std::vector<Ref<KartTrailDef>> kartTrails;
    std::vector<Ref<KartDecalDef>> kartDecals;
    /// In the order of `karts`.
    std::vector<Ref<SceneObject>> garageKarts;
    std::vector<KartUpgradeType> VisibleUpgradeTypes;
    float statDisplayRangeMin = 0.05f;
    float statDisplayRangeMax = 0.98f;
    int kartStatVisualRange = 500;

private:
    static constexpr int unread = -1;

    std::optional<int> IndexOf(std::string_view id) const;
    int ClampedIndex(int index) const;
    int ReadSelection() const;
    float ShareOfRange(KartUpgradeType type, float value) const;
    void OnLevelLoaded();
    void ForgetSelection();

    int selectedKart = unread;
    std::map<KartUpgradeType, StatValueRange> kartStatExtremes;
};

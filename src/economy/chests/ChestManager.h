#pragma once

#include "core/SingletonBehaviour.h"
#include "economy/chests/ChestVisualDef.h"

#include <optional>

struct SharedChestDrop;

/// Turns the name of a chest type into what the player sees of it. It goes with the menu's scene.
class ChestManager : public SingletonBehaviour<ChestManager> {
public:
    static void Describe(Description<ChestManager>& d);

    /// Whether a claim is on its way, so that no second one may start. `ChestClaim` keeps it.
    static bool GetChestClaimingStatus() { return currentlyClaiming; }
    static void SetChestClaimingStatus(bool claiming) { currentlyClaiming = claiming; }

    bool DontDestroy() const override { return false; }

    /// The look "empty" for an unknown chest; the first one, and an error in the log, for an unknown look.
    Ref<ChestVisualDef> GetChestVisuals(std::string_view chestName) const;
    Ref<Sprite> GetChestSprite(std::string_view chestName) const { return GetChestVisuals(chestName)->icon; }
    Ref<Sprite> GetChestAltSprite(std::string_view chestName) const { return GetChestVisuals(chestName)->AltIcon(); }
    std::string GetChestVisualTemplateName(std::string_view chestName) const;
    Ref<SceneObject> GetChestTemplate(std::string_view chestName) const;
    /// Its tooltip. Empty if it has none, or lacks the drop that the tooltip tells of.
    std::string GetInfoText(std::string_view chestName) const;
    /// Of a chest that holds nothing but coins or the like, always as many.
    static std::optional<int> GetKnownAmount(std::string_view chestName);

    /// A copy to fill in: of the first look if there is no such one.
    Ref<ChestItemVisualDef> GetChestItemVisualDef(std::string_view visualID) const;
    Ref<ChestItemVisualDef> GetChestItemVisualDef(const SharedChestDrop& drop) const;

    std::vector<Ref<ChestVisualDef>> chestVisuals;
    /// The first is "CHEST_AD".
    std::vector<Ref<ChestItemVisualDef>> chestItemVisuals;

private:
    static inline bool currentlyClaiming = false;
};

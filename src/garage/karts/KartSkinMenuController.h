#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <array>
#include <string>
#include <vector>

class GarageCard;
class KartCustomizationDef;
class KartDecalDef;

/// Lists the paint jobs, trails or decals of the kart on the garage's stage, and puts on the one that is clicked.
class KartSkinMenuController : public Component {
public:
    enum class Tab { PAINT_JOBS, TRAILS, DECALS };

    /// Tells whether the decals are now listed.
    static inline Event<bool> OnDecalTabStateChanged;
    static inline Event<const KartDecalDef&> OnDecalSelected;
    /// The list closes, and the selected kart looks different: its id, and the indices of paint, trail and decal.
    static inline Event<std::string, int, int, int> OnKartCustomizationChanged;

    static void Describe(Description<KartSkinMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;
    void LoadContent(Tab selectedTab);

private:
    struct SkinButton {
        Ref<GarageCard> card;
        Ref<KartCustomizationDef> cosmetic;
    };

    void AddButton(const Ref<KartCustomizationDef>& cosmetic);
    void Pick(const SkinButton& button);
    void RefreshMarks();
    void RefreshEquipped() const;

    Ref<GarageCard> skinButtonTemplate;
    Ref<SceneObject> buttonRoot;

    std::vector<SkinButton> skinButtons;
    std::array<int, 3> initialChoices{};
};

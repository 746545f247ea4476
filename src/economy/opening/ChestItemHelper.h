#pragma once

#include "backend/data/Rarity.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

class ChestItemVisualDef;
class CurrencyDef;
class Graphic;
class Image;
class Particles;
class Sprite;
class Text;

/// One reward card of the chest's screen. While it is dealt its details stand beside it; in the summary's row it has
/// only its face.
class ChestItemHelper : public Component {
public:
    static void Describe(Description<ChestItemHelper>& d);

    void SetContent(const Ref<ChestItemVisualDef>& look, bool showDetail);
    void SetContent(bool showDetail) { SetContent(chestItemVisualDef, showDetail); }
    const Ref<ChestItemVisualDef>& Look() const { return chestItemVisualDef; }
    /// What tilts: the card without its details.
    const Ref<SceneObject>& CardRoot() const { return cardRoot; }

    /// Shows the card's back and turns it over. The bar then fills from where it stood before this chest.
    void Reveal();
    /// Face up at once.
    void SkipReveal();
    /// Shows the bar as it stands with this chest.
    void InitBar();
    void ShowAnimation();

private:
    /// Copies of a part, or blueprints, on the way to the next upgrade or to the kart.
    struct Progress {
        int gained = 0, owned = 0;
        /// 0 where there is nothing more to reach.
        int needed = 0;
        bool canUpgrade = false;

        float Before() const { return float(std::max(owned - gained, 0)); }
    };

    void ShowPlainCard();
    void ShowPart();
    void ShowCosmetic(Rarity shown);
    void ShowBlueprint();
    void ShowCurrency(const CurrencyDef& currency);
    void ShowRarity(Rarity shown);
    void ShowName(const std::string& name);
    void ShowKart(const std::string& name);
    void UpdateBar(float copies);
    void OnTurned();
    Routine FillBar();

    Ref<SceneObject> cardRoot, detailRoot;
    Ref<Image> rarityBackground, icon, kartIcon, kartIconBlueprint, progressBar;
    Ref<Text> rarityName, nameText, amountText, progressText;
    Ref<Text> detailKindText, detailNameText, detailWordsText, kartNameText;
    Ref<SceneObject> newMark, progressRoot, kartRoot;
    Ref<SceneObject> cardUpgradeAvailableIndicator, detailUpgradeAvailableIndicator;
    /// They take the colour of the rarity.
    std::vector<Ref<Graphic>> glows;
    Ref<Particles> sparks, turnBurst;
    /// For rewards without a rarity, in the colour of their look.
    Ref<Sprite> plainBackground;
    Color normalBarColor, upgradeBarColor;

    Ref<ChestItemVisualDef> chestItemVisualDef;
    std::optional<Rarity> rarity;
    std::optional<Progress> progress;
    RoutineHandle filling;
};

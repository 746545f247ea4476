#pragma once

#include "engine/base/Function.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class FloatAnimation;
class Image;
class Material;
class PartDef;
class Text;
struct BackendPart;

/// The tile of one part: its level, and how many copies the player has towards the next.
class UpgradeButtonController : public Component {
public:
    static void Describe(Description<UpgradeButtonController>& d);
    /// The level as players count it.
    static int ShownLevel(const BackendPart& part);
    /// As on its card in a chest.
    static Color ColorOf(const PartDef& part);

    void Init(const std::string& partName, Function<void()> onButtonPress = {}, Function<void()> onEquipPress = {});
    void ShowFreeSlot();
    /// From the player's record and the selected kart.
    void UpdateUI();
    void RefreshEquipStatus() const;
    void RefreshIndicator() const;
    /// A selected part counts as seen.
    void SetSelected(bool isSelected) const;

    /// Empty for a free slot.
    Ref<PartDef> part;
    Ref<Image> icon;

private:
    void ShowStock(const BackendPart& owned) const;
    void OnButtonPressed();
    void OnEquipPressed();

    Ref<Image> bg, upgradeBar;
    Ref<Text> partNameText, levelText, countText;
    Ref<SceneObject> normalRoot, emptyRoot, openRoot, lockedRoot;
    Ref<SceneObject> selectionVisuals, equipVisuals, newPartIndicator;
    std::vector<Ref<SceneObject>> upgradeVisuals;
    Ref<FloatAnimation> bobbing;
    Ref<Material> lockedMaterial;
    Color lockedColor, collectingColor, upgradeColor, maxColor;

    Function<void()> onButtonPress, onEquipPress;
};

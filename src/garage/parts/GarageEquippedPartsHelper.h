#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;
class Text;
struct BackendPart;

/// One of a kart's places for a part.
class PartSlot : public Component {
public:
    static void Describe(Description<PartSlot>& d);

    /// Null for a free slot.
    void Show(const BackendPart* part) const;

private:
    Ref<SceneObject> equippedContainer, freeContainer, upgradeIndicator;
    Ref<Image> icon, rarityBackground;
    Ref<Text> levelText;
};

/// The slots of the kart on the garage's stage, with the parts that it carries.
class GarageEquippedPartsHelper : public Component {
public:
    static inline Event<> OnPartRemoved;
    static inline Event<> OnEmptySlotPressed;

    static void Describe(Description<GarageEquippedPartsHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnKartChanged(const std::string& kart);
    void RefreshPartStatus();
    void RemovePart(int index);
    void OpenUpgradePopup(int index);
    void EmptySlotPress();

    std::vector<Ref<PartSlot>> slots;
    std::string currentKart;
};

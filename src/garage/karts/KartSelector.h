#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <string_view>

class KartCustomizationDef;
class KartDef;

/// Puts a kart on the garage's stage, which is its own object, with the player's driver and what is stored of its
/// looks. The kart that it shows need not be the one that the player races with.
class KartSelector : public Component {
public:
    /// Builds nothing anew if it stands there as it should.
    void ShowSelectedKart();
    void SetCurrentKart(std::string_view kartID);
    void OnPreviousKart() { Show(currentKart - 1); }
    void OnNextKart() { Show(currentKart + 1); }
    /// Makes the shown kart the one to race with.
    void SelectCurrent() const;
    /// Writes the selected kart's level and parts into its record, from which every device builds it for a race.
    static void PublishSelectedKart();
    /// The driver is pleased.
    void Cheer() const;

    /// Stores the choice for the shown kart. Of a decal that is all: the decal editor puts it on.
    void Equip(const KartCustomizationDef& cosmetic);
    bool IsEquipped(const KartCustomizationDef& cosmetic) const;
    /// Lets other players see the shown kart's looks, if it is the selected one.
    void PublishLooks() const;

    const Ref<SceneObject>& KartObject() const { return kartObj; }
    KartDef& GetCurrentKart() const;
    int GetCurrentSkin() const;
    int GetCurrentTrail() const;
    int GetCurrentDecal() const;

private:
    void Show(int index);
    void UpdateSkin();

    int currentKart = 0;
    Ref<SceneObject> kartObj;
    /// The record of the driver who sits in it.
    std::string shownDriver;
    /// The address of its paint job's texture, which is given back when another takes its place.
    std::string shownPaint;
};

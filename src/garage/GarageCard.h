#pragma once

#include "backend/data/Rarity.h"
#include "engine/base/Function.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <string>

class Image;
class Material;
class Sprite;
class Text;

/// One choice in the garage: a kart, something to put on it, or something for the driver to wear.
class GarageCard : public Component {
public:
    struct Face {
        Ref<Sprite> picture;
        std::string name;
        ::Rarity rarity = ::Rarity::COMMON;
        bool isLocked = false;
        /// It is among the deals of the day.
        bool isOnSale = false;
        Color tint = Color::white;
    };

    static void Describe(Description<GarageCard>& d);
    static Color TileColorOf(Rarity rarity);

    void Set(const Face& face, Function<void()> onClick);
    void SetSelected(bool isSelected) const;
    void SetNewState(bool isNew) const;
    /// If it has the mark of a deal: draws the eye to it.
    void ShakeSale() const;
    bool IsLocked() const;

    Ref<Image> icon;

private:
    Ref<Text> title;
    Ref<SceneObject> selected, lockObject, saleObject, newIndicator;
    Ref<Material> lockMaterial;
};

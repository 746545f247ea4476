/*
 * Shows one choice as a card and passes its clicks on. Set spreads a Face over the card's parts
 * and keeps no copy of it, so the active state of the lock and sale objects is the only record:
 * IsLocked and ShakeSale read it back from there. Selection and the new mark are not part of a
 * Face and are set separately.
 */
#include "garage/GarageCard.h"

#include "core/widgets/AnimatedButton.h"
#include "engine/animation/Tween.h"
#include "engine/assets/Theme.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"

Color GarageCard::TileColorOf(Rarity rarity) {
    switch (rarity) {
    case Rarity::COMMON:
        return Theme::ColorOf("Lavender");
    case Rarity::RARE:
        return Theme::ColorOf("SkyDeep");
    case Rarity::EPIC:
        return Theme::ColorOf("Violet");
    // Any rarity not listed above shares this colour.
    default:
        return Theme::ColorOf("YellowDeep");
    }
}

void GarageCard::Describe(Description<GarageCard>& d) {
    d.Field("icon", &GarageCard::icon, Mark::Required);
    d.Field("title", &GarageCard::title, Mark::Required);
    d.Field("selected", &GarageCard::selected, Mark::Required);
    d.Field("lockObject", &GarageCard::lockObject, Mark::Required);
    d.Field("saleObject", &GarageCard::saleObject, Mark::Required);
    d.Field("newIndicator", &GarageCard::newIndicator, Mark::Required);
    d.Field("lockMaterial", &GarageCard::lockMaterial);
}

void GarageCard::Set(const Face& face, Function<void()> onClick) {
    icon->SetSprite(face.picture);
    icon->SetColor(face.tint);
    // Passing null for an unlocked face takes off the material that an earlier, locked face may
    // have left.
    icon->SetMaterial(face.isLocked ? lockMaterial : nullptr);
    title->SetText(face.name);
    lockObject->SetActive(face.isLocked);
    saleObject->SetActive(face.isOnSale);
    Get<Image>()->SetColor(TileColorOf(face.rarity));
    AnimatedButton& button = *Get<AnimatedButton>();
    button.LoadColorStates();
    button.clicked.Add(this, std::move(onClick));
}

void GarageCard::SetSelected(bool isSelected) const {
    selected->SetActive(isSelected);
}

void GarageCard::SetNewState(bool isNew) const {
    newIndicator->SetActive(isNew);
}

void GarageCard::ShakeSale() const {
    if (!saleObject->ActiveSelf())
        return;
    // Quick clicks would otherwise leave several tweens pulling at the same scale.
    Tween::CancelAll(saleObject);
    // Grows to 1.7 times in 0.15 s, then springs back over 0.6 s, so the whole takes 0.75 s and
    // ends at normal size.
    Tween::Sequence()
        .Then(Tween::Scale(saleObject, Vec3::one * 1.7f, 0.15f, Ease::OutQuad))
        .Then(Tween::Scale(saleObject, Vec3::one, 0.6f, Ease::OutElastic))
        .Run();
}

// The answer is meaningful only after Set, which is what switches the lock object.
bool GarageCard::IsLocked() const {
    return lockObject->ActiveSelf();
}

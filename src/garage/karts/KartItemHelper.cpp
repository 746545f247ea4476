/*
 * Turns a general garage card into that of one kart. `SetData` has to come first, because it
 * writes the kart's id into the object's name, from which `ShowPaint` and `ShowGoal` find the kart
 * again. Thus picture and goal can be refreshed later without building the card anew.
 */
#include "garage/karts/KartItemHelper.h"

#include "engine/animation/Tween.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/GarageCard.h"
#include "garage/panels/KartUnlockProgress.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "ui/decoration/RectAnimator.h"

namespace {

// The setting under the kart's id holds the id of the chosen paint, which `GetSkinIndex` turns
// into a place in `kartSkins`. The reference points into that paint, so nothing is copied.
const Ref<Sprite>& PictureOf(const KartDef& kart) {
    return kart.kartSkins.at(kart.GetSkinIndex(Settings::Text(kart.kartID)))->kartIcon;
}

} // namespace

void KartItemHelper::Describe(Description<KartItemHelper>& d) {
    d.Field("goalRoot", &KartItemHelper::goalRoot, Mark::Required);
    d.Field("goalIcon", &KartItemHelper::goalIcon, Mark::Required);
    d.Field("goalText", &KartItemHelper::goalText, Mark::Required);
    d.Field("trophySprite", &KartItemHelper::trophySprite, Mark::Required);
    d.Field("blueprintSprite", &KartItemHelper::blueprintSprite, Mark::Required);
    d.Field("lockIconAnimation", &KartItemHelper::lockIconAnimation, Mark::Required);
}

void KartItemHelper::SetData(const KartDef& kart, Function<void()> onClick) const {
    const bool isLocked = !kart.IsUnLocked();
    // Counts only while the kart is locked: once won, it is shown as common, even if it was
    // collected.
    const bool isCollected = isLocked && !KartUnlockProgress::Of(kart.kartID).isOnRoad;
    object->name = kart.kartID;
    Get<GarageCard>()->Set({.picture = PictureOf(kart),
                            .name = kart.GetLocalizedName(),
                            .rarity = isCollected ? Rarity::EPIC : Rarity::COMMON,
                            .isLocked = isLocked},
                           std::move(onClick));
    // After `Set`, since `ShowGoal` asks the card whether it is locked.
    ShowGoal();
}

void KartItemHelper::ShowPaint() const {
    Get<GarageCard>()->icon->SetSprite(PictureOf(*KartManager::Instance()->GetKartDef(object->name)));
}

void KartItemHelper::SetSelected(bool isSelected) const {
    constexpr float selectedScale = 1.3f, growingTime = 0.25f;
    const GarageCard& card = *Get<GarageCard>();
    card.SetSelected(isSelected);
    // Without this, a quick change of selection would leave two tweens pulling at the same icon's
    // scale.
    Tween::CancelAll(card.icon->object);
    Tween::Scale(card.icon->object, Vec3::one * (isSelected ? selectedScale : 1), growingTime, Ease::OutBack);
}

void KartItemHelper::ShowGoal() const {
    const KartUnlockProgress progress = KartUnlockProgress::Of(object->name);
    goalRoot->SetActive(Get<GarageCard>()->IsLocked() && progress.HasGoal());
    // Both kinds of goal share one icon and one text: the number needed for a kart on the road,
    // else the fraction of blueprints.
    goalIcon->SetSprite(progress.isOnRoad ? trophySprite : blueprintSprite);
    goalText->SetText(progress.isOnRoad ? std::to_string(progress.needed) : progress.Fraction());
    lockIconAnimation->SetEnabled(progress.IsLastBlueprintForSale());
}

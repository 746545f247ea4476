/*
 * Shows how many copies of a part the player has against what its next upgrade asks for, with the
 * kart it belongs to. `SetPart` stores the name and `Refresh` reads everything anew from it, so a
 * name must be set before the first refresh.
 */
#include "economy/purchase/KartPartCounter.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"

// The two required fields are used unchecked; the other widgets are tested for null before each
// use.
void KartPartCounter::Describe(Description<KartPartCounter>& d) {
    d.Field("kartImage", &KartPartCounter::kartImage);
    d.Field("progressBar", &KartPartCounter::progressBar, Mark::Required);
    d.Field("kartNameField", &KartPartCounter::kartNameField);
    d.Field("partCountField", &KartPartCounter::partCountField, Mark::Required);
    d.Field("partNameField", &KartPartCounter::partNameField);
    d.Field("upgradeBar", &KartPartCounter::upgradeBar);
    d.Field("upgradeIndicator", &KartPartCounter::upgradeIndicator);
    d.Field("normalBarColor", &KartPartCounter::normalBarColor);
    d.Field("upgradeBarColor", &KartPartCounter::upgradeBarColor);
}

void KartPartCounter::SetPart(const std::string& name) {
    partName = name;
    Refresh(true);
}

void KartPartCounter::Refresh(bool showUpgradeBar) {
    const Ref<KartDef> kart = KartManager::Instance()->GetKartDef(Shared::GetPartCar(partName).Name);
    if (kartImage)
        kartImage->SetSprite(kart->kartIcon);
    if (kartNameField)
        kartNameField->SetText(kart->GetLocalizedName());
    if (const Ref<PartDef> definition = PartHelper::Instance()->GetPart(partName); definition && partNameField)
        partNameField->SetText(definition->GetFriendlyName());
    if (upgradeBar)
        upgradeBar->SetActive(showUpgradeBar);

    // Held for the whole method, since `part` is a raw pointer obtained through it.
    const std::shared_ptr<User> me = User::Me();
    const BackendPart* part = me->GetPart(partName);
    // A part without a record shows an empty bar. With 12 copies and a price of 20 it shows
    // "12/20" and a fill of 0.6; 25 copies would pass on 1.25. No next price, or one that asks for
    // no parts, counts as the maximum, which also keeps zero out of the division.
    if (!part)
        ShowProgress("0/0", 0, false);
    else if (const PartUpgradePrice* price = part->NextUpgradePrice(); price && price->parts > 0)
        ShowProgress(fmt::format("{}/{}", part->Count, price->parts), float(part->Count) / float(price->parts),
                     me->CanUpgrade(partName, true));
    else
        ShowProgress(Texts::Of("UI_MAXIMUM"), 1, false);
}

void KartPartCounter::ShowProgress(const std::string& count, float fill, bool canUpgrade) const {
    partCountField->SetText(count);
    progressBar->SetFill(fill);
    progressBar->SetColor(canUpgrade ? upgradeBarColor : normalBarColor);
    if (upgradeIndicator)
        upgradeIndicator->SetActive(canUpgrade);
}

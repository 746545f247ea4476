/*
 * Fills the card of a bundle of kart parts from the chest behind it. The base class shows its
 * content first, then come the picture of the kart on offer and a row for each of four rarities.
 * The amounts are summed from the chest's drop groups.
 */
#include "economy/offers/KartSegmentBundleHelper.h"

#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "economy/offers/BundleReward.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"

void KartSegmentBundleHelper::Describe(Description<KartSegmentBundleHelper>& d) {
    d.Base<BundleHelper>();
    d.Field("kartImage", &KartSegmentBundleHelper::kartImage, Mark::Required);
    d.Field("commonPartsField", &KartSegmentBundleHelper::commonPartsField, Mark::Required);
    d.Field("rarePartsField", &KartSegmentBundleHelper::rarePartsField, Mark::Required);
    d.Field("epicPartsField", &KartSegmentBundleHelper::epicPartsField, Mark::Required);
    d.Field("legendaryPartsField", &KartSegmentBundleHelper::legendaryPartsField, Mark::Required);
}

void KartSegmentBundleHelper::ShowContent(const SharedChestType& chest) {
    BundleHelper::ShowContent(chest);
    // The kart isn't in the chest's data, but is asked from the offer controller. If no kart is
    // found, the image keeps its sprite.
    if (const Ref<KartDef> kart =
            KartManager::Instance()->GetKartDef(KartSegmentOfferController::GetCurrentOfferKartID()))
        kartImage->SetSprite(kart->kartIcon);
    ShowParts(commonPartsField, chest, "COMMON");
    ShowParts(rarePartsField, chest, "RARE");
    ShowParts(epicPartsField, chest, "EPIC");
    ShowParts(legendaryPartsField, chest, "LEGENDARY");
}

/// Those that are sure to come, or a range if more may come.
void KartSegmentBundleHelper::ShowParts(const Ref<BundleReward>& row, const SharedChestType& chest,
                                        std::string_view rarity) const {
    int least = 0, most = 0;
    for (const std::vector<SharedChestDrop>& group : chest.Drops) {
        // A group is judged by its first drop alone, so its entries have to share type and rarity.
        // The check for an empty one must come first.
        if (group.empty() || group[0].type != "PART" || group[0].typeInfo != rarity)
            continue;
        // A drop that may fail to come adds nothing to the least. A group with chance 1 and 2 to 4
        // parts, and another below 1 with 1 to 3, give 2 and 7, so the row shows a range.
        least += group[0].chance >= 1 ? group[0].min : 0;
        most += group[0].max;
    }
    using RichTextExtensions::GetCurrencyString;
    ShowAmount(row, most == 0       ? ""
                    : least == most ? GetCurrencyString(most)
                                    : GetCurrencyString(least) + " - " + GetCurrencyString(most));
}

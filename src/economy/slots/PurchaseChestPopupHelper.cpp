/*
 * Fills the popup that sells a chest: its picture and price, and a row for each kind of reward
 * with the least and most it can give. SetData finds the chest by the first reward's typeInfo,
 * SumDrops adds up its matching drops, and RewardHelper writes the range or hides its row. Coins
 * and gems may be scaled by the player's economy test segment before they are shown.
 */
#include "economy/slots/PurchaseChestPopupHelper.h"

#include "backend/config/ABTestManager.h"
#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <ranges>

namespace {

// Both ends start at 0, so a chest without a matching drop gives an empty range, and its row is
// hidden.
struct DropRange {
    int least = 0, most = 0;
};

/// An empty `typeInfo` takes all drops of the type.
DropRange SumDrops(const SharedChestType& chest, std::string_view type, std::string_view typeInfo) {
    DropRange sum;
    // The drops lie in nested lists; joining them sums a type over the whole chest.
    for (const SharedChestDrop& drop : chest.Drops | std::views::join) {
        if (drop.type != type || (!typeInfo.empty() && drop.typeInfo != typeInfo))
            continue;
        // Only a certain drop raises the least, while a possible one still raises the most. A drop
        // of 2 to 5 with chance 1 and one of 1 to 3 with chance 0.3 give 2 to 8 together.
        sum.least += drop.chance == 1 ? drop.min : 0;
        sum.most += drop.chance > 0 && drop.chance <= 1 ? drop.max : 0;
    }
    return sum;
}

// A part of another rarity fits none of the four part rows and would be left out of the popup
// unnoticed, so it is logged. The rows are still filled.
void ReportUnknownRarities(const SharedChestType& chest) {
    constexpr std::string_view rarities[] = {"COMMON", "RARE", "EPIC", "LEGENDARY"};
    for (const SharedChestDrop& drop : chest.Drops | std::views::join)
        if (drop.type == "PART" && std::ranges::count(rarities, drop.typeInfo) == 0)
            Log::Error("PART Rarity did not match any predetermined rarities: " + drop.typeInfo);
}

} // namespace

void RewardHelper::Describe(Description<RewardHelper>& d) {
    d.Field("rewardLabel", &RewardHelper::rewardLabel, Mark::Required);
}

void RewardHelper::SetRange(int least, int most) {
    using RichTextExtensions::GetCurrencyString;
    // Judged by the most, because a least of 0 is normal for a drop that is not certain: 0 to 5
    // stays visible.
    object->SetActive(most > 0);
    rewardLabel->SetText(GetCurrencyString(least) + " - " + GetCurrencyString(most));
}

void PurchaseChestPopupHelper::Describe(Description<PurchaseChestPopupHelper>& d) {
    using Self = PurchaseChestPopupHelper;
    d.Field("icon", &Self::icon, Mark::Required);
    d.Field("price", &Self::price, Mark::Required);
    d.Field("priceIcon", &Self::priceIcon, Mark::Required);
    d.Field("coins", &Self::coins, Mark::Required);
    d.Field("gems", &Self::gems, Mark::Required);
    d.Field("skins", &Self::skins, Mark::Required);
    d.Field("paintjobs", &Self::paintjobs, Mark::Required);
    d.Field("commonParts", &Self::commonParts, Mark::Required);
    d.Field("rareParts", &Self::rareParts, Mark::Required);
    d.Field("epicParts", &Self::epicParts, Mark::Required);
    d.Field("legendaryParts", &Self::legendaryParts, Mark::Required);
}

void PurchaseChestPopupHelper::SetData(const ShopItemVisualDef& visuals) {
    icon->SetSprite(visuals.itemSprite);
    RichTextExtensions::SetCurrencyText(*price, visuals.priceAmount);
    priceIcon->SetSprite(visuals.costSprite);

    // Only the first reward names the chest; further ones are not looked at.
    const std::string chestName = visuals.rewards.empty() ? "" : visuals.rewards.front().typeInfo;
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    if (chest)
        ReportUnknownRarities(*chest);
    else
        Log::Error("chest specs not found" + chestName + "itemID: " + visuals.itemID);

    // The popup is kept between its openings, so without a chest the last one's rows must go.
    const auto show = [&](RewardHelper& row, std::string_view type, std::string_view typeInfo, float multiplier = 1) {
        const DropRange range = chest ? SumDrops(*chest, type, typeInfo) : DropRange();
        // Both ends are scaled alike and rounded to whole amounts: 10 to 30 with a multiplier of
        // 1.5 reads 15 to 45.
        row.SetRange(RoundToInt(float(range.least) * multiplier), RoundToInt(float(range.most) * multiplier));
    };
    const EconomyABSetting* segment = ABTestManager::Instance()->GetCurrentEconomyTestSegmentSettings();
    // There may be no segment, so the pointer is tested first, and the two rows below read a
    // multiplier only when this is true.
    const bool isScaled = segment && segment->IsSegmentEnabled;
    show(*coins, "CURRENCY", "coins", isScaled ? segment->CoinMultiplier : 1);
    show(*gems, "CURRENCY", "diamonds", isScaled ? segment->GemMultiplier : 1);
    show(*skins, "SKIN", "");
    show(*paintjobs, "CAR_SKIN", "");
    show(*commonParts, "PART", "COMMON");
    show(*rareParts, "PART", "RARE");
    show(*epicParts, "PART", "EPIC");
    show(*legendaryParts, "PART", "LEGENDARY");
}

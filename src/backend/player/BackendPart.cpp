/*
 * Derives a part's level, prices and effect from the copies spent on it. The price list for the
 * part's rarity drives this: its length is the highest level, and its copy counts are the steps
 * against which UsedCount is measured. The level then becomes a share of the highest one, at which
 * the definition works out its values. No result is stored, so a changed UsedCount shows in the
 * next call.
 */
#include "backend/player/BackendPart.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "net/transport/NetUtils.h"

namespace {

// The span is a view and owns nothing, so don't keep it beyond the price list it looks into.
std::span<const PartUpgradePrice> PricesOf(const BackendPart& part) {
    const Ref<PartDef> definition = part.partDef();
    if (!definition)
        return {};
    return Shared::GetPartCar(part.Name).GetPartPrices(definition->Rarity);
}

float ShareOf(int level, int maxLevel) {
    // The test avoids a division by zero for parts without levels. The cap serves
    // GetNextOrLastScalar, which asks for one level more: at 5 of 5, the 6 is cut to 5 and gives
    // 1.
    return maxLevel > 0 ? float(std::min(level, maxLevel)) / float(maxLevel) : 0;
}

} // namespace

Ref<PartDef> BackendPart::partDef() const {
    return PartHelper::Instance()->GetPart(Name);
}

int BackendPart::GetMaxLevel() const {
    return int(PricesOf(*this).size());
}

int BackendPart::GetCurrentLevel() const {
    std::vector<int> steps;
    for (const PartUpgradePrice& price : PricesOf(*this))
        steps.push_back(price.parts);
    int missing = 0;
    int required = 0;
    return NetUtils::GetLevel(steps, UsedCount, missing, required);
}

const PartUpgradePrice* BackendPart::NextUpgradePrice() const {
    const int level = GetCurrentLevel();
    // As levels count from 0, the current level is also the number of the next step. At the top
    // there is no such step, so the lookup is skipped.
    return level < GetMaxLevel() ? Shared::GetPartUpgradeCost(Name, level) : nullptr;
}

int BackendPart::GetUIStartLevel() const {
    // With 12 prices for common parts and 8 for this one, the shown levels run from 4 to 12.
    return int(Shared::GetPartCar(Name).GetPartPrices(Rarity::COMMON).size()) - GetMaxLevel();
}

int BackendPart::GetCurrentLevelUI() const {
    return GetCurrentLevel() + GetUIStartLevel();
}

int BackendPart::GetMaxLevelUI() const {
    return GetMaxLevel() + GetUIStartLevel();
}

float BackendPart::GetLevelScalar() const {
    return ShareOf(GetCurrentLevel(), GetMaxLevel());
}

float BackendPart::GetNextOrLastScalar() const {
    return ShareOf(GetCurrentLevel() + 1, GetMaxLevel());
}

float BackendPart::GetValue(int index) const {
    const Ref<PartDef> definition = partDef();
    return definition ? definition->GetValue(GetLevelScalar(), index) : 1;
}

std::vector<StatRowContent> BackendPart::GetEffectDescription() const {
    const Ref<PartDef> definition = partDef();
    if (!definition)
        return {};
    return definition->GetEffectDescription(GetLevelScalar(), GetNextOrLastScalar());
}

void BackendPart::Describe(Description<BackendPart>& d) {
    d.Field("Name", &BackendPart::Name);
    d.Field("Count", &BackendPart::Count);
    d.Field("UsedCount", &BackendPart::UsedCount);
}

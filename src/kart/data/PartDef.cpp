/*
 * Supplies the numbers and texts that describe a part. GetEffectDescription evaluates each value
 * range and stat modifier at two level scalars, and MakeRow turns each pair into a row with a
 * current value and an increase. Rows for values come before those for modifiers.
 */
#include "kart/data/PartDef.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/documents/Unicode.h"
#include "engine/render/Sprite.h"

namespace {

/// `neutral` is what counts as no effect: 1 for a factor that is shown as a gain, else 0.
StatRowContent MakeRow(std::string_view titleKey, float now, float next, float neutral, bool percentage) {
    const float value = now - neutral;
    // Rounding to three decimals takes float noise out of the difference. Going from 1.05 to 1.1
    // with a neutral of 1 gives a value of 0.05 and an increase of 0.05. The value itself isn't
    // rounded.
    const float increase = Round((next - neutral - value) * 1000) / 1000;
    return {Texts::Of(titleKey), value, increase, percentage};
}

} // namespace

void PartDef::Describe(Description<PartDef>& d) {
    d.Field("FriendlyName", &PartDef::FriendlyName);
    d.Field("Icon", &PartDef::Icon);
    d.Field("Rarity", &PartDef::Rarity);
    d.Field("PartDescription", &PartDef::PartDescription);
    d.Field("LerpIncreaseSpeedMult", &PartDef::LerpIncreaseSpeedMult);
    d.Field("LerpDecreaseSpeedMult", &PartDef::LerpDecreaseSpeedMult);
    d.Field("Values", &PartDef::Values);
    d.Field("ValueTitleLocalizations", &PartDef::ValueTitleLocalizations);
    d.Field("StatModifiers", &PartDef::StatModifiers);
    d.Field("DeveloperHints", &PartDef::DeveloperHints);
}

std::string PartDef::GetEffectLocalization(KartUpgradeType type) {
    switch (type) {
    case KartUpgradeType::SPEED:
        return "PARTS_EFFECT_KEYWORD_SPEED";
    case KartUpgradeType::ACCELERATION:
        return "PARTS_EFFECT_KEYWORD_ACCELERATION";
    case KartUpgradeType::HANDLING:
        return "PARTS_EFFECT_KEYWORD_HANDLING";
    case KartUpgradeType::NITRO:
        return "PARTS_EFFECT_KEYWORD_BOOST";
    case KartUpgradeType::GRAVITY:
        return "PARTS_EFFECT_KEYWORD_GRAVITY";
    }
    // Reached only by a number outside the enum. Unlike KartStats::GetStat, this doesn't throw.
    return "UNKNOWN";
}

float PartDef::GetValue(float t, int index) const {
    return index >= 0 && index < std::ssize(Values) ? Values[index].GetValue(t) : 1;
}

std::string PartDef::GetFriendlyName() const {
    // Without a text key the asset's own name is shown, untranslated.
    return FriendlyName.empty() ? name : Texts::Of(FriendlyName);
}

std::string PartDef::GetRarityTranslation() const {
    // Any other rarity is shown with the text of COMMON.
    const bool hasOwnText = Rarity == ::Rarity::RARE || Rarity == ::Rarity::EPIC || Rarity == ::Rarity::LEGENDARY;
    return Texts::Upper(Texts::Of("PARTS_RARITY_" + EnumName(hasOwnText ? Rarity : ::Rarity::COMMON)));
}

std::vector<StatRowContent> PartDef::GetEffectDescription(float current, float next) const {
    std::vector<StatRowContent> rows;
    for (std::size_t i = 0; i < Values.size(); ++i) {
        const ValueRange& range = Values[i];
        const bool percentage = range.ConvertDescriptionPercentage;
        // The 1 comes off percentages only: a factor of 1.05 becomes 0.05, while a plain value of
        // 3 stays 3.
        const float neutral = percentage && range.SubtractFromPercentages ? 1 : 0;
        // Each value needs a title at the same index, as at() throws std::out_of_range when the
        // titles run out first.
        rows.push_back(
            MakeRow(ValueTitleLocalizations.at(i), range.GetValue(current), range.GetValue(next), neutral, percentage));
    }
    // A modifier is a factor on a stat, so its row is always a percentage measured from 1.
    for (const PartStatModifier& modifier : StatModifiers)
        rows.push_back(MakeRow(GetEffectLocalization(modifier.UpgradeType), modifier.GetValue(current),
                               modifier.GetValue(next), 1, true));
    return rows;
}

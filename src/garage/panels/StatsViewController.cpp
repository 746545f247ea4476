/*
 * Turns a kart's stats into bars that glide from their old values to the new ones.
 * StatsViewController works out three values for each visible upgrade type and hands them to the
 * StatsItem of that type. The item keeps a start, a goal and a progress between them, and redraws
 * on late frames until progress reaches 1.
 */
#include "garage/panels/StatsViewController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/RectTransform.h"
#include "engine/interface/text/Text.h"
#include "engine/math/Scalars.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"

void StatsItem::Describe(Description<StatsItem>& d) {
    d.Field("statField", &StatsItem::statField, Mark::Required);
    d.Field("valueBar", &StatsItem::valueBar, Mark::Required);
    d.Field("upgradeBar", &StatsItem::upgradeBar, Mark::Required);
    d.Field("upgradeCap", &StatsItem::upgradeCap, Mark::Required);
}

void StatsItem::SetValues(float newCurrentFill, float newMaxFill, int stat, bool instant) {
    // Has to come before the goal and the progress change, as Shown() reads both. A call in
    // mid-glide then goes on from what is on screen, without a jump.
    from = Shown();
    to = {newCurrentFill, newMaxFill, static_cast<float>(stat)};
    progress = instant ? 1 : 0;
    SetElements(Shown());
}

void StatsItem::OnLateFrame() {
    if (progress >= 1)
        return;
    // Adds the frame's seconds, so 0.25 s in, a fill going from 0.2 to 0.6 shows 0.3.
    progress = Clamp01(progress + Time::Delta());
    SetElements(Shown());
}

StatsItem::Values StatsItem::Shown() const {
    return {Lerp(from.fill, to.fill, progress), Lerp(from.maxFill, to.maxFill, progress),
            Lerp(from.stat, to.stat, progress)};
}

void StatsItem::SetElements(const Values& values) const {
    valueBar->SetFill(values.fill);
    upgradeBar->SetFill(values.maxFill);
    // Both anchors share one x, which keeps the cap at the end of the current fill over the bar's
    // full height.
    upgradeCap->SetAnchors({values.fill, 0}, {values.fill, 1});
    statField->SetText(std::to_string(RoundToInt(values.stat)));
}

void StatsViewController::Describe(Description<StatsViewController>& d) {
    d.Field("statsItems", &StatsViewController::statsItems);
}

void StatsViewController::UpdateData(const std::string& kartID, int overrideLevel, bool instant) const {
    const KartManager& karts = *KartManager::Instance();
    const KartStatsDef& stats = *karts.GetKartDef(kartID)->kartStats;
    for (const KartUpgradeType type : karts.VisibleUpgradeTypes) {
        const float upgraded = User::Me()->GetUpgradeTWithParts(kartID, type, overrideLevel);
        // The enum's value is the index, and at() throws if the list has no item for it.
        statsItems.at(std::to_underlying(type))
            ->SetValues(karts.GetStatVisualT(type, stats.GetStat(type, upgraded)),
                        karts.GetStatVisualT(type, stats.MaxValues.GetStat(type)),
                        karts.GetKartStatDisplayValue(type, stats, upgraded), instant);
    }
}

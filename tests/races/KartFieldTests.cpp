#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "support/GameTest.h"
#include "support/KartTrials.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

/// All karts at the level at which they are won. `compare_karts` shows the same figures as a table.
class KartField : public GameTest {
protected:
    const std::vector<Ref<KartDef>>& karts = KartManager::Instance()->karts;
};

TEST_F(KartField, GivesEachKartAStrengthInWhichAllOthersAreClearlyWorse) {
    constexpr float clearly = 1.01f;
    StrengthTrials trials;
    std::set<std::string> masters;
    for (const StrengthTrials::Strength& strength : StrengthTrials::All()) {
        std::vector<std::pair<float, std::string>> ranking;
        for (const Ref<KartDef>& kart : karts)
            ranking.emplace_back(trials.Measure(strength, kart->kartStats), kart->friendlyName);
        std::ranges::sort(ranking, std::greater());
        EXPECT_GT(ranking[0].first, clearly * ranking[1].first) << strength.name;
        masters.insert(ranking[0].second);
    }
    EXPECT_EQ(masters.size(), karts.size()) << testing::PrintToString(masters);
}

// One drive scatters by one per cent, the mean of four by half as much.
TEST_F(KartField, LapsTheTracksInMuchTheSameTime) {
    const std::vector<std::string> tracks = LapTrials::Tracks();
    std::map<std::string, float> seconds;
    for (const Ref<KartDef>& kart : karts) {
        LapTrials::Enter(kart->kartID);
        for (const std::string& track : tracks)
            seconds[kart->friendlyName] += LapTrials::Lap(track, 1);
    }
    float sum = 0;
    for (const auto& [kart, total] : seconds)
        sum += total;
    const float mean = sum / static_cast<float>(seconds.size());
    for (const auto& [kart, total] : seconds)
        EXPECT_NEAR(total / mean, 1, 0.02) << kart;
}

// Both are easily overdone, and then cost more time than they win. One race scatters by a second a lap.
TEST_F(KartField, IsFasterWithTheBestSteeringAndWithTheLongestJumps) {
    const auto lapWith = [](const std::vector<BackendPart>& parts) {
        constexpr int races = 16;
        LapTrials::Enter("KART_KART", 1, parts);
        return LapTrials::RacingLap("City_Speedway", races, 0);
    };
    const float without = lapWith({});
    for (const std::string_view part : {"PART_STEERING", "PART_INCREASED_AIR_TIME"})
        EXPECT_LT(lapWith({LapTrials::Upgraded(part, 10)}), without) << part;
}

/// What the garage tells of a kart, beside what the kart then does.
class GarageNumbers : public KartField {
protected:
    struct Figures {
        float truth = 0;
        int shown = 0;
    };

    static Figures Of(const KartDef& kart, KartUpgradeType stat, int level, const std::vector<BackendPart>& parts) {
        LapTrials::Enter(kart.kartID, level, parts);
        const KartUpgradeDef::KartUpgrade upgrade = KartUpgradeDef::Create(kart.kartID, *User::Me())->GetUpgrade(stat);
        const float shownT = User::Me()->GetUpgradeTWithParts(kart.kartID, stat);
        return {kart.kartStats->GetStat(stat, upgrade.t) * upgrade.partModifier,
                KartManager::Instance()->GetKartStatDisplayValue(stat, *kart.kartStats, shownT)};
    }

    /// With one more level, and with one more upgrade of each part.
    static std::vector<Figures> Gains(const KartDef& kart, KartUpgradeType stat, int level, int upgrades) {
        std::vector<BackendPart> parts;
        for (const std::string_view name : LapTrials::statParts)
            parts.push_back(LapTrials::Upgraded(name, upgrades));
        std::vector<Figures> gains{Of(kart, stat, level + 1, parts)};
        for (BackendPart& part : parts) {
            const BackendPart before = std::exchange(part, LapTrials::Upgraded(part.Name, upgrades + 1));
            gains.push_back(Of(kart, stat, level, parts));
            part = before;
        }
        const Figures now = Of(kart, stat, level, parts);
        for (Figures& gain : gains)
            gain = {gain.truth - now.truth, gain.shown - now.shown};
        return gains;
    }
};

TEST_F(GarageNumbers, ShowMoreForWhatGivesMore) {
    for (const Ref<KartDef>& kart : karts)
        for (const KartUpgradeType stat : KartManager::Instance()->VisibleUpgradeTypes)
            for (const auto& [level, upgrades] : {std::pair(1, 0), {4, 3}, {6, 2}, {3, 6}}) {
                std::vector<Figures> gains = Gains(*kart, stat, level, upgrades);
                std::ranges::sort(gains, {}, &Figures::truth);
                EXPECT_TRUE(std::ranges::is_sorted(gains, {}, &Figures::shown))
                    << kart->friendlyName << ", " << EnumName(stat) << " at level " << level;
                EXPECT_GT(gains.rbegin()[1].shown, 0);
            }
}

} // namespace

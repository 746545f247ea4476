/*
 * Works out how far a kart has come towards its next level and what it costs to get there at once.
 * The rules come from the game data, found by the kart's name: one statistic counts, with one
 * requirement for each step. Progress is what that statistic gained since the last level.
 * NextLevelPrice turns the missing share into points, and CanLevelUp holds the price against the
 * current user's balances. A kart that the game data lacks simply has no next level.
 */
#include "backend/player/BackendCar.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/math/Scalars.h"

namespace {

// In the order of `PlayerCarStatType`.
constexpr std::string_view requirementKeys[] = {
    "QUESTS_TYPE_DRIVE_X_METERS",       "QUESTS_TYPE_FINISH_X_RACES", "QUESTS_TYPE_COLLECT_POWERUP",
    "QUESTS_TYPE_COLLECT_X_LIGHTNINGS", "QUESTS_TYPE_DRIFT_X_METERS", "QUESTS_TYPE_OVERTAKE_X",
    "QUESTS_TYPE_X_DRIFT_BOOSTS",       "QUESTS_TYPE_DRIVE_NO_STEER",
};

/// False at the top, and also where the game data doesn't say what the next level takes.
bool HasNextLevel(const BackendCar& car) {
    // Level 0, the default, is refused too, as levels count from 1. The last test also proves that
    // the game data knows the kart, so callers may dereference both LevelUpStatType and SharedCar
    // after a true result.
    return car.Level >= 1 && car.Level < car.GetMaxLevel() && car.LevelUpStatType();
}

} // namespace

const SharedCar* BackendCar::SharedCar() const {
    return Shared::GetCarDef(Name);
}

std::optional<PlayerCarStatType> BackendCar::LevelUpStatType() const {
    const ::SharedCar* shared = SharedCar();
    return shared ? ParseEnum<PlayerCarStatType>(shared->LevelRequirementStat) : std::nullopt;
}

int BackendCar::GetMaxLevel() const {
    const ::SharedCar* shared = SharedCar();
    // Each requirement leads from one level to the next, so three of them make four levels. An
    // unknown kart has a maximum of 1.
    return (shared ? int(shared->LevelRequirements.size()) : 0) + 1;
}

bool BackendCar::IsMaxLevel() const {
    return Level == GetMaxLevel();
}

float BackendCar::GetLevelScalar(int overrideLevel) const {
    // With a maximum of 4, level 1 gives 0.25 and level 4 gives 1, so a new kart doesn't start at
    // 0. A negative override means the kart's own level.
    return Clamp01(float(overrideLevel >= 0 ? overrideLevel : Level) / float(GetMaxLevel()));
}

float BackendCar::GetLevelProgress(int& current, int& target) const {
    // Set before the early return, so that a kart without a next level reads as 0 of 1 and the
    // target isn't left unset.
    current = 0;
    target = 1;
    if (!HasNextLevel(*this))
        return 0;
    const PlayerCarStatType stat = *LevelUpStatType();
    // A statistic of 700 that stood at 500 at the last level gives 200; against a target of 800
    // the progress is 0.25.
    current = Stats.GetStat(stat) - Stats.GetLastLevelStat(stat);
    target = SharedCar()->GetLevelupStatRequirement(Level);
    return InverseLerp(0.0f, float(target), float(current));
}

std::string BackendCar::GetLevelProgressText() const {
    if (!HasNextLevel(*this))
        return {};
    // The statistic's number is the index, so a new statistic needs its key in the table as well,
    // or this reads past the end.
    return Texts::Format(Texts::Of(requirementKeys[std::to_underlying(*LevelUpStatType())]),
                         SharedCar()->GetLevelupStatRequirement(Level));
}

std::optional<BackendCar::LevelPrice> BackendCar::NextLevelPrice(const ::SharedCar& rules,
                                                                 const SharedCarSettings& prices) const {
    const std::optional<PlayerCarStatType> stat = ParseEnum<PlayerCarStatType>(rules.LevelRequirementStat);
    // The shortest list decides which levels have a price: with 10 requirements but 8 coin costs,
    // level 8 is the last that can be paid for.
    const size_t steps =
        std::min({rules.LevelRequirements.size(), prices.LevelCoinCosts.size(), prices.LevelPointCosts.size()});
    if (!stat || Level < 1 || std::cmp_greater(Level, steps))
        return std::nullopt;
    const int gained = Stats.GetStat(*stat) - Stats.GetLastLevelStat(*stat);
    // With 200 gained of 800, the missing share is 0.75; a full cost of 50 points then comes to
    // 37.5, which the cast below cuts to 37. The coins are not reduced.
    const float missing = 1 - InverseLerp(0.0f, float(rules.GetLevelupStatRequirement(Level)), float(gained));
    return LevelPrice{prices.GetLevelUpCoinCostAtLevel(Level),
                      int(missing * float(prices.GetLevelUpPointCostAtLevel(Level)))};
}

bool BackendCar::CanLevelUp(int& coinCost, int& pointCost) const {
    const SharedCarSettings& prices = Shared::sharedData().CarSettings;
    const ::SharedCar* rules = SharedCar();
    const std::optional<LevelPrice> price = rules ? NextLevelPrice(*rules, prices) : std::nullopt;
    // Both amounts are filled in even on failure, so a caller that shows them without checking the
    // result has defined numbers.
    coinCost = price ? price->coins : unaffordable;
    pointCost = price ? price->points : unaffordable;
    if (!price)
        return false;
    const std::shared_ptr<User> me = User::Me();
    return me->GetBalance("coins") >= coinCost && me->GetBalance(prices.SkipCurrency) >= pointCost;
}

void BackendCar::Describe(Description<BackendCar>& d) {
    d.Field("CarId", &BackendCar::CarId);
    d.Field("Name", &BackendCar::Name);
    d.Field("BlueprintCount", &BackendCar::BlueprintCount);
    d.Field("IsUnlocked", &BackendCar::IsUnlocked);
    d.Field("Skins", &BackendCar::Skins);
    d.Field("Parts", &BackendCar::Parts);
    d.Field("XP", &BackendCar::XP);
    d.Field("Level", &BackendCar::Level);
    d.Field("Stats", &BackendCar::Stats);
    d.Field("MissingXP", &BackendCar::MissingXP);
    d.Field("RequiredXP", &BackendCar::RequiredXP);
}

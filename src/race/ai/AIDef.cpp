/*
 * Settles what a computer driver is like, in one of three ways: from described fields, by lot, or
 * from a wanted difficulty. Both makers start from the same basic driver and then draw from
 * Random::rules, so the order of the draws decides which value gets which number.
 */
#include "race/ai/AIDef.h"

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "presentation/characters/CharacterDef.h"

namespace {

Ref<AIDef> MakeDriver(std::string name) {
    const Ref<AIDef> driver = Assets::Make<AIDef>(std::move(name));
    // AIAttraction adds these up to 0.3, 0.6 and 0.9 and holds one random number against them,
    // which leaves about a tenth of the draws for no kind at all.
    driver->boostPadChance = driver->itemBoxChance = driver->coinChance = 0.3f;
    driver->shortcutStartWindow = 10;
    return driver;
}

/// Between what the worst and the best driver would draw. The draws are made one by one, since the order in which a
/// call's arguments are evaluated is not the same for every compiler.
float DrawDistance(Vec2 worstRange, Vec2 bestRange, float difficulty) {
    // Both draws are made whatever the difficulty. With -20 for the worst, -120 for the best and a
    // difficulty of 0.5 the result is -70.
    const float worst = Random::rules.Float(worstRange.x, worstRange.y);
    const float best = Random::rules.Float(bestRange.x, bestRange.y);
    return Lerp(worst, best, difficulty);
}

void DrawRacePlan(AIDef& driver) {
    enum Plan { FastStarter, StrongFinisher, Steady, planCount };
    const int plan = Random::rules.Int(0, planCount);
    const float d = driver.difficulty;
    if (plan == FastStarter) {
        driver.targetDistanceA = DrawDistance({-50, 0}, {-150, -100}, d);
        driver.targetDistanceB = DrawDistance({20, 50}, {-70, -40}, d);
    } else if (plan == StrongFinisher) {
        driver.targetDistanceA = DrawDistance({20, 50}, {-70, -40}, d);
        driver.targetDistanceB = DrawDistance({-50, 0}, {-150, -50}, d);
    } else {
        // The one plan without further draws: at d = 0.5 both distances are -25.
        driver.targetDistanceA = driver.targetDistanceB = Lerp(0, -50, d);
    }
}

} // namespace

void AIDef::Describe(Description<AIDef>& d) {
    // The strings are the fields' names outside the code; a member can be renamed as long as its
    // string stays.
    d.Field("kartID", &AIDef::kartID);
    d.Field("kartSkinID", &AIDef::kartSkinID);
    d.Field("randomizedCharacter", &AIDef::randomizedCharacter);
    d.Field("character", &AIDef::character);
    d.Field("playerName", &AIDef::playerName);
    d.Field("difficulty", &AIDef::difficulty);
    d.Field("driftDifficulty", &AIDef::driftDifficulty);
    d.Field("driftBoostDifficulty", &AIDef::driftBoostDifficulty);
    d.Field("itemDifficulty", &AIDef::itemDifficulty);
    d.Field("kartUpgrades", &AIDef::kartUpgrades);
    d.Field("maxSpeedUpMultiplier", &AIDef::maxSpeedUpMultiplier);
    d.Field("maxSlowDownMultiplier", &AIDef::maxSlowDownMultiplier);
    d.Field("speedMultiplier", &AIDef::speedMultiplier);
    d.Field("nostartBoostChance", &AIDef::nostartBoostChance);
    d.Field("startBoost1Chance", &AIDef::startBoost1Chance);
    d.Field("startBoost2Chance", &AIDef::startBoost2Chance);
    d.Field("startBoost3Chance", &AIDef::startBoost3Chance);
    d.Field("startBoostExplosionChance", &AIDef::startBoostExplosionChance);
    d.Field("boostPadChance", &AIDef::boostPadChance);
    d.Field("itemBoxChance", &AIDef::itemBoxChance);
    d.Field("coinChance", &AIDef::coinChance);
    d.Field("shortcutStartWindow", &AIDef::shortcutStartWindow);
    d.Field("shortcutDifficulty", &AIDef::shortcutDifficulty);
    d.Field("isBoss", &AIDef::isBoss);
    d.Field("targetDistanceA", &AIDef::targetDistanceA);
    d.Field("targetDistanceB", &AIDef::targetDistanceB);
}

Ref<AIDef> AIDef::CreateDefault() {
    const Ref<AIDef> made = MakeDriver("DefaultAI");
    AIDef& ai = *made;
    // One draw per skill, so a driver can be good at one and bad at another.
    for (float* skill : {&ai.difficulty, &ai.driftDifficulty, &ai.driftBoostDifficulty, &ai.itemDifficulty,
                         &ai.kartUpgrades, &ai.shortcutDifficulty})
        *skill = Random::rules.Float();
    ai.nostartBoostChance = 0.5f;
    ai.startBoost1Chance = ai.startBoost2Chance = ai.startBoost3Chance = 0.3f;
    ai.startBoostExplosionChance = 0.1f;
    Log::Info("create default ai");
    return made;
}

Ref<AIDef> AIDef::CreateDynamic(float difficulty, float variance, float upgrades, float speedMultiplier) {
    const Ref<AIDef> made = MakeDriver("DynamicAI");
    AIDef& ai = *made;
    // Separate draws again: difficulty 0.5 with variance 0.1 puts each of the four between 0.4 and
    // 0.6.
    for (float* skill : {&ai.difficulty, &ai.driftDifficulty, &ai.driftBoostDifficulty, &ai.itemDifficulty})
        *skill = difficulty + Random::rules.Float(-variance, variance);
    ai.shortcutDifficulty = difficulty;
    ai.kartUpgrades = upgrades;
    ai.speedMultiplier = speedMultiplier;

    // The difficulty as drawn, not the one asked for, so that the values below fit this driver.
    const float d = ai.difficulty;
    ai.maxSlowDownMultiplier = Lerp(0.9f, 1, d);
    ai.maxSpeedUpMultiplier = Lerp(1, 1.25f, d);
    // Needs ai.difficulty to be set, and sets the distances that are logged below.
    DrawRacePlan(ai);
    // The five start chances add up to 1 for any d: 0.3 + 0.3 + 0.3 + 0 + 0.1 at 0, and 0 + 0 +
    // 0.05 + 0.9 + 0.05 at 1. A change to one has to be balanced by the others to keep that.
    ai.nostartBoostChance = ai.startBoost1Chance = Lerp(0.3f, 0, d);
    ai.startBoost2Chance = Lerp(0.3f, 0.05f, d);
    ai.startBoost3Chance = Lerp(0, 0.9f, d);
    ai.startBoostExplosionChance = Lerp(0.1f, 0.05f, d);
    Log::Info(fmt::format("create dynamic ai, difficulty: {} upgrades:{} targetA: {} targetB: {}", d, upgrades,
                          ai.targetDistanceA, ai.targetDistanceB));
    return made;
}

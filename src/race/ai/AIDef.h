#pragma once

#include "engine/assets/Asset.h"

class CharacterDef;

/// Who a computer driver is and how well it drives. Difficulties run from 0, hopeless, to 1, flawless.
class AIDef : public Asset {
public:
    static void Describe(Description<AIDef>& d);
    /// A driver whose skills are all drawn by lot.
    static Ref<AIDef> CreateDefault();
    /// A driver whose skills lie within `variance` of `difficulty`, with one of three plans for the race.
    static Ref<AIDef> CreateDynamic(float difficulty, float variance, float upgrades, float speedMultiplier);

    std::string kartID;
    std::string kartSkinID;
    bool randomizedCharacter = false;
    Ref<CharacterDef> character;
    std::string playerName;

    float difficulty = 0;
    float driftDifficulty = 0;
    float driftBoostDifficulty = 0;
    float itemDifficulty = 0;
    /// Where its kart's stats lie between their least and their best.
    float kartUpgrades = 0;
    /// Factors on top speed: far behind and far ahead of where it wants to be, and always.
    float maxSpeedUpMultiplier = 1.2f;
    float maxSlowDownMultiplier = 0.6f;
    float speedMultiplier = 1;

    /// Weights of how its start goes.
    float nostartBoostChance = 0;
    float startBoost1Chance = 0;
    float startBoost2Chance = 0;
    float startBoost3Chance = 0;
    float startBoostExplosionChance = 0;
    /// The shares of the time in which it has an eye for each.
    float boostPadChance = 0;
    float itemBoxChance = 0;
    float coinChance = 0;
    /// Metres before a shortcut in which it may turn into it.
    float shortcutStartWindow = 0;
    float shortcutDifficulty = 0;
    bool isBoss = false;
    /// Metres that it wants to be behind the player, at the start and at the finish.
    float targetDistanceA = 0;
    float targetDistanceB = 0;
};

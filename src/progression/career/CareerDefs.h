#pragma once

#include "engine/assets/Asset.h"
#include "race/core/GameType.h"
#include "weapons/drops/DropTable.h"

#include <vector>

class AIDef;
class TextAsset;
class WeaponDef;

enum class CareerGoalType {
    PLACEMENT,
    BOLTS,
    DRIFT,
    DRIFTBOOST,
    JUMPBOOST,
    HITENEMY,
    PURPLEBOOST,
    FASTESTLAP,
    GHOST,
    FINISH
};

/// What earns one medal of a career level.
class CareerGoalDef : public Asset {
public:
    static void Describe(Description<CareerGoalDef>& d);

    CareerGoalType goalType = CareerGoalType::PLACEMENT;
    int requiredValue = 0;
};

/// One race of the career, as far as the race itself needs to know it.
class CareerLevelDef : public Asset {
public:
    static void Describe(Description<CareerLevelDef>& d);

    std::string trackID;
    bool mirroredTrack = false;
    std::vector<Ref<TextAsset>> ghosts;
    std::vector<Ref<AIDef>> opponents;
    GameType gameType = GameType::CAREER;
    int lapCount = 3;
    Ref<CareerGoalDef> raceGoal, extraGoal1, extraGoal2;
    /// The seconds that a challenge begins with.
    float startTime = 10;
    bool disableStartBoost = false;
    /// Empty: the game data's table.
    DropTable itemDrops;
    std::vector<Ref<WeaponDef>> bannedItems, bannedItemsBots;
};

class CareerCupDef : public Asset {
public:
    static void Describe(Description<CareerCupDef>& d);

    std::vector<Ref<CareerLevelDef>> careerLevelDefs;
};

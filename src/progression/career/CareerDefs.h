#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Vectors.h"
#include "race/core/GameType.h"
#include "weapons/drops/DropTable.h"

#include <array>
#include <vector>

class AIDef;
class Sprite;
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

    /// In the player's language.
    std::string GetText() const;

    std::string friendlyName;
    /// The key of its text, in which {0} stands for `requiredValue`.
    std::string localization;
    CareerGoalType goalType = CareerGoalType::PLACEMENT;
    int requiredValue = 0;
};

/// Picks a level's icon on the map.
enum class CareerType { RACE, BOOST_RACE, DUEL, TIMEATTACK };

/// One race of the career.
class CareerLevelDef : public Asset {
public:
    static constexpr int goalCount = 3;

    static void Describe(Description<CareerLevelDef>& d);

    /// In the order of their medals. Any of them may be empty.
    std::array<Ref<CareerGoalDef>, goalCount> Goals() const { return {raceGoal, extraGoal1, extraGoal2}; }

    std::string trackID;
    bool mirroredTrack = false;
    /// These two are keys of texts.
    std::string friendlyName, friendlyGameModeText;
    std::vector<Ref<TextAsset>> ghosts;
    std::vector<Ref<AIDef>> opponents;
    /// MULTIPLAYER makes it a race through matchmaking.
    GameType gameType = GameType::CAREER;
    CareerType careerType = CareerType::RACE;
    int lapCount = 3;
    Ref<CareerGoalDef> raceGoal, extraGoal1, extraGoal2;
    /// The seconds that a challenge begins with.
    float startTime = 10;
    bool disableStartBoost = false;
    /// Empty: the game data's table.
    DropTable itemDrops;
    std::vector<Ref<WeaponDef>> bannedItems, bannedItemsBots;
    /// These two belong to the record, but the game doesn't go by them.
    Curve botSpeedCurve;
    int medalRequirement = 0;
};

enum class NodeType { LEVEL, REWARD, LOCK, CORNER };

/// One point of a cup's map.
struct NodeData {
    static void Describe(Description<NodeData>& d);

    NodeType type = NodeType::LEVEL;
    /// From the middle of the map's lower edge.
    Vec2 position;
    std::vector<int> childNodeIndices;
    /// Each of these three belongs to one type of node.
    int levelNodeIndex = 0;
    int lockRequiredMedals = 0;
    std::string rewardID;
};

/// A cup's levels, and the map that leads through them.
class CareerCupDef : public Asset {
public:
    static void Describe(Description<CareerCupDef>& d);

    int LevelCount() const { return static_cast<int>(careerLevelDefs.size()); }
    /// The first node that is no node's child; null if there is none.
    const NodeData* GetRootNode() const;

    /// The cup screen doesn't list it.
    bool secret = false;
    /// The key of its name.
    std::string cupName;
    Ref<Sprite> cupHeader, cupImage, trophySprite;
    std::vector<Ref<CareerLevelDef>> careerLevelDefs;
    /// A tree.
    std::vector<NodeData> nodeDatas;
    int requiredTrophies = 0;
    /// The land that the map lies in.
    std::string bgLevelID;
    Color ExtendColor = Color::white;
};

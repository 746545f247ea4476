/*
 * Describes the career's data, from goals through levels and map nodes to cups, and answers two
 * questions about it. The Describe functions pair each field's name with its member. A cup holds
 * its levels and its map's nodes in two separate lists, and nodes refer to each other by index.
 * GetRootNode works out where the map begins from those links, as no node is marked as the root.
 */
#include "progression/career/CareerDefs.h"

#include "engine/assets/TextAsset.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "race/ai/AIDef.h"
#include "weapons/core/WeaponDef.h"

#include <algorithm>

void CareerGoalDef::Describe(Description<CareerGoalDef>& d) {
    d.Field("friendlyName", &CareerGoalDef::friendlyName);
    d.Field("localization", &CareerGoalDef::localization);
    d.Field("goalType", &CareerGoalDef::goalType);
    d.Field("requiredValue", &CareerGoalDef::requiredValue);
}

// Looks the text up by its key and fills in the number: a text such as "Collect {0}" with a
// requiredValue of 20 reads "Collect 20".
std::string CareerGoalDef::GetText() const {
    return Texts::Format(Texts::Of(localization), requiredValue);
}

void CareerLevelDef::Describe(Description<CareerLevelDef>& d) {
    d.Field("trackID", &CareerLevelDef::trackID);
    d.Field("mirroredTrack", &CareerLevelDef::mirroredTrack);
    d.Field("friendlyName", &CareerLevelDef::friendlyName);
    d.Field("ghosts", &CareerLevelDef::ghosts);
    d.Field("opponents", &CareerLevelDef::opponents);
    d.Field("friendlyGameModeText", &CareerLevelDef::friendlyGameModeText);
    d.Field("gameType", &CareerLevelDef::gameType);
    d.Field("careerType", &CareerLevelDef::careerType);
    d.Field("lapCount", &CareerLevelDef::lapCount);
    d.Field("botSpeedCurve", &CareerLevelDef::botSpeedCurve);
    d.Field("raceGoal", &CareerLevelDef::raceGoal);
    d.Field("extraGoal1", &CareerLevelDef::extraGoal1);
    d.Field("extraGoal2", &CareerLevelDef::extraGoal2);
    d.Field("medalRequirement", &CareerLevelDef::medalRequirement);
    d.Field("startTime", &CareerLevelDef::startTime);
    d.Field("disableStartBoost", &CareerLevelDef::disableStartBoost);
    d.Field("bannedItems", &CareerLevelDef::bannedItems);
    d.Field("bannedItemsBots", &CareerLevelDef::bannedItemsBots);
    d.Field("itemDrops", &CareerLevelDef::itemDrops);
}

void NodeData::Describe(Description<NodeData>& d) {
    d.Field("type", &NodeData::type);
    d.Field("position", &NodeData::position);
    // Positions in the cup's nodeDatas, so inserting or reordering nodes means adjusting these as
    // well.
    d.Field("childNodeIndices", &NodeData::childNodeIndices);
    d.Field("levelNodeIndex", &NodeData::levelNodeIndex);
    d.Field("lockRequiredMedals", &NodeData::lockRequiredMedals);
    d.Field("rewardID", &NodeData::rewardID);
}

void CareerCupDef::Describe(Description<CareerCupDef>& d) {
    d.Field("secret", &CareerCupDef::secret);
    d.Field("cupName", &CareerCupDef::cupName);
    d.Field("cupHeader", &CareerCupDef::cupHeader);
    d.Field("cupImage", &CareerCupDef::cupImage);
    d.Field("trophySprite", &CareerCupDef::trophySprite);
    d.Field("careerLevelDefs", &CareerCupDef::careerLevelDefs);
    d.Field("nodeDatas", &CareerCupDef::nodeDatas);
    d.Field("requiredTrophies", &CareerCupDef::requiredTrophies);
    d.Field("bgLevelID", &CareerCupDef::bgLevelID);
    d.Field("ExtendColor", &CareerCupDef::ExtendColor);
}

// The pointer leads into nodeDatas and is valid only until that vector changes. An empty map, or
// one in which each node is listed as a child, gives null.
const NodeData* CareerCupDef::GetRootNode() const {
    for (int index = 0; index < std::ssize(nodeDatas); ++index) {
        // If node 0 lists 2 and node 1 lists 0, then 0 has a parent and 1 has none, so node 1 is
        // the root.
        const auto isParent = [index](const NodeData& node) {
            return std::ranges::count(node.childNodeIndices, index) > 0;
        };
        if (std::ranges::none_of(nodeDatas, isParent))
            return &nodeDatas[index];
    }
    return nullptr;
}

/*
 * Decides which cups are open, which map nodes let the player pass and which chests are claimed.
 * It stores nothing and reads the goal states and the user's record on each call.
 */
#include "progression/career/CareerProgress.h"

#include "backend/player/User.h"
#include "progression/career/CareerDefs.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"

#include <algorithm>

bool CareerProgress::IsCupOpen(int cupIndex) {
    if (cupIndex == 0)
        return true;
    const Ref<CareerCupDef>& before = LevelManager::Instance()->CareerCups.at(cupIndex - 1);
    // One medal in the last level of the cup before is enough. A missing cup keeps the next one
    // closed.
    return before &&
           CountMedals(RaceGoalManager::Instance()->GetGoalStates(cupIndex - 1, before->LevelCount() - 1)) > 0;
}

bool CareerProgress::LetsPass(const NodeData& node, int cupIndex) {
    const RaceGoalManager& goals = *RaceGoalManager::Instance();
    // A level needs its first goal met, and a lock enough medals from this cup; other nodes always
    // let the player pass.
    if (node.type == NodeType::LEVEL)
        return goals.GetGoalStates(cupIndex, node.levelNodeIndex)[0];
    return node.type != NodeType::LOCK || goals.GetCupCollectedMedals(cupIndex) >= node.lockRequiredMedals;
}

bool CareerProgress::IsClaimed(const std::string& chest) {
    return std::ranges::count(User::Me()->ClaimedChests, chest) > 0;
}

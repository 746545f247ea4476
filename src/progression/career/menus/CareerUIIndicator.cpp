/*
 * Counts what waits in the career and puts the number on a badge. For chests it walks the nodes of
 * each cup from the root and goes no further than the player can pass. For new cups it compares
 * trophies and medals instead. OnFrame picks one of the two counts by a flag, and both end in
 * Show.
 */
#include "progression/career/menus/CareerUIIndicator.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/CareerProgress.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"

namespace {

bool HasTrophiesFor(const CareerCupDef& cup) {
    return User::Me()->SkillRating >= cup.requiredTrophies;
}

// The node is counted before LetsPass is asked, so an unclaimed chest that blocks the path still
// counts 1, while those behind it count nothing. The nodes must form a tree: a loop would never
// end, and a chest with two parents would count twice.
int CountChestsFrom(const NodeData& node, const CareerCupDef& cup, int cupIndex) {
    int chests = node.type == NodeType::REWARD && !CareerProgress::IsClaimed(node.rewardID) ? 1 : 0;
    if (CareerProgress::LetsPass(node, cupIndex))
        for (const int child : node.childNodeIndices)
            chests += CountChestsFrom(cup.nodeDatas.at(child), cup, cupIndex);
    return chests;
}

int CountChests(const Ref<CareerCupDef>& cup, int cupIndex) {
    if (!cup) {
        Log::Error("Career cup is null! Cannot check career chest amount!");
        return 0;
    }
    // A secret cup has no map to show.
    if (cup->secret || !(CareerProgress::IsCupOpen(cupIndex) || HasTrophiesFor(*cup)))
        return 0;
    const NodeData* root = cup->GetRootNode();
    if (!root)
        Log::Error("Root node not found. Cannot check career chest amount!");
    return root ? CountChestsFrom(*root, *cup, cupIndex) : 0;
}

} // namespace

void CareerUIIndicator::Describe(Description<CareerUIIndicator>& d) {
    d.Field("displayRoot", &CareerUIIndicator::displayRoot, Mark::Required);
    d.Field("newCupsText", &CareerUIIndicator::newCupsText, Mark::Required);
    d.Field("showCareerChestAmountInsteadOfNewCupsAmount",
            &CareerUIIndicator::showCareerChestAmountInsteadOfNewCupsAmount);
    d.Field("showExclamationMarkInsteadOfNumber", &CareerUIIndicator::showExclamationMarkInsteadOfNumber);
}

int CareerUIIndicator::GetClaimableCareerChestCount() {
    int chests = 0;
    for (int index = 0; index < std::ssize(LevelManager::Instance()->CareerCups); ++index)
        chests += GetClaimableCareerChestCount(index);
    return chests;
}

// An index outside the list throws, while an empty entry in it is logged and counts 0.
int CareerUIIndicator::GetClaimableCareerChestCount(int cupIndex) {
    return CountChests(LevelManager::Instance()->CareerCups.at(cupIndex), cupIndex);
}

void CareerUIIndicator::OnFrame() {
    constexpr float secondsBetweenChestCounts = 1, secondsBeforeCupCount = 0.2f;
    updateTimer += Time::Delta();
    if (!showCareerChestAmountInsteadOfNewCupsAmount) {
        // The flag keeps this to one count, however long the badge stays.
        if (updateTimer > secondsBeforeCupCount && !hasCountedCups)
            UpdateNewCupsState();
    } else if (updateTimer >= secondsBetweenChestCounts) {
        // The remainder is dropped, so counts are at least a second apart: a timer at 1.01
        // restarts from 0, not from 0.01.
        updateTimer = 0;
        Show(GetClaimableCareerChestCount());
    }
}

// A call from elsewhere sets the flag as well, and OnFrame then does not count again. One medal is
// enough for a cup to be no longer new.
void CareerUIIndicator::UpdateNewCupsState() {
    hasCountedCups = true;
    const std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    int newCups = 0;
    for (int index = 0; index < std::ssize(cups); ++index)
        if (cups[index] && !cups[index]->secret && HasTrophiesFor(*cups[index]) &&
            RaceGoalManager::Instance()->GetCupCollectedMedals(index) < 1)
            ++newCups;
    Show(newCups);
}

// At 0 the badge is hidden, though its text is still written.
void CareerUIIndicator::Show(int count) {
    displayRoot->SetActive(count > 0);
    newCupsText->SetText(showExclamationMarkInsteadOfNumber ? "!" : std::to_string(count));
}

/*
 * Works out how far a player is in the teaching cup and requests the chests that its passed levels
 * still owe. Progress isn't stored here but read anew from the goal states and the user's record.
 * What is kept is the cup's index, which OnAwake must find before the other methods can give a
 * useful answer. A login or a passed race goes through CheckFtueSync to OwedChests, and from there
 * to the routine that asks the server.
 */
#include "progression/career/FtueCupController.h"

#include "backend/client/Backend.h"
#include "backend/config/ABTestManager.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"

#include <algorithm>
#include <memory>

void FtueCupController::OnAwake() {
    const std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    const auto found = std::ranges::find_if(cups, [](const auto& cup) { return cup && cup->name == ftueCupID; });
    // Empty entries count too, because the index is used on this same list later.
    cupIndex = found == cups.end() ? -1 : static_cast<int>(found - cups.begin());
    Backend::OnLogin.Add(this, &FtueCupController::CheckFtueSync);
}

Ref<CareerCupDef> FtueCupController::GetFtueCup() const {
    const std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    return cupIndex >= 0 && cupIndex < std::ssize(cups) ? cups[cupIndex] : nullptr;
}

Ref<CareerLevelDef> FtueCupController::GetNextLevel() const {
    const Ref<CareerCupDef> cup = GetFtueCup();
    for (int index = 0; cup && index < std::ssize(cup->careerLevelDefs); ++index)
        if (!IsPassed(index))
            return cup->careerLevelDefs[index];
    return {};
}

bool FtueCupController::IsFtueCupFinished() const {
    return isSkipped || !GetNextLevel() || User::Me()->SkillRating >= Shared::sharedData().Rank.FtueEndRank;
}

int FtueCupController::GetFtueCupRaceIndex() const {
    const Ref<CareerCupDef> cup = GetFtueCup();
    // GameManager::careerLevel is also set by merely opening a cup's map, so it doesn't prove by
    // itself that a career race is on.
    if (!cup || !RaceGoalManager::Instance()->CheckForCareerRace())
        return -1;
    const auto found = std::ranges::find(cup->careerLevelDefs, GameManager::careerLevel);
    return found == cup->careerLevelDefs.end() ? -1 : static_cast<int>(found - cup->careerLevelDefs.begin());
}

bool FtueCupController::IsFtueCustomizationDone() const {
    return isFtueCustomizationDone || !IsFirstFtueCupRace() ||
           ABTestManager::Instance()->CheckABFeatureFlag("SkipFtueCustomization");
}

void FtueCupController::CheckFtueSync(bool loginSuccess) {
    // A second routine beside the first would ask for the same chests again.
    if (loginSuccess && !granting.Running())
        granting = Start(GiveFtueChests(OwedChests()));
}

bool FtueCupController::IsPassed(int levelIndex) const {
    return RaceGoalManager::Instance()->GetGoalStates(cupIndex, levelIndex)[0];
}

std::vector<int> FtueCupController::OwedChests() const {
    const Ref<CareerCupDef> cup = GetFtueCup();
    std::vector<int> owed;
    for (int number = 1; cup && number <= std::ssize(cup->careerLevelDefs); ++number) {
        // Chest numbers run one ahead of level indices: the level with index 2 pays
        // "ftueLeagueChest3".
        const std::string chest = fmt::format("{}{}", baseChestName, number);
        if (IsPassed(number - 1) && std::ranges::count(User::Me()->ClaimedChests, chest) == 0)
            owed.push_back(number);
    }
    return owed;
}

// A chest that fails stays out of the record, and so is owed again at the next login or the next passed race.
Routine FtueCupController::GiveFtueChests(std::vector<int> chests) {
    for (const int number : chests) {
        // The server refuses the chest of a level whose medal is still on its way.
        co_await Until([] { return !Backend::Instance()->IsSaving(); });
        // Shared with the callback, so that a late reply still has something to write to if the
        // routine is gone.
        const auto isAnswered = std::make_shared<bool>(false);
        // A reply that will be followed by another attempt doesn't end the wait.
        Backend::Instance()->GiveNextFtueChest(
            number, [isAnswered](const HttpRequest& request) { *isAnswered = !request.IsResendPending; });
        co_await Until([isAnswered] { return *isAnswered; });
    }
}

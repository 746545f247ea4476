#include "progression/career/FtueCupController.h"

#include "engine/describe/Description.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"

#include <algorithm>

void FtueCupController::Describe(Description<FtueCupController>& d) {
    d.Field("cupIndex", &FtueCupController::cupIndex);
}

Ref<CareerCupDef> FtueCupController::GetFtueCup() const {
    const std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    return cupIndex >= 0 && cupIndex < std::ssize(cups) ? cups[cupIndex] : nullptr;
}

int FtueCupController::GetFtueCupRaceIndex() const {
    const Ref<CareerCupDef> cup = GetFtueCup();
    if (!cup || !RaceGoalManager::Instance()->CheckForCareerRace())
        return -1;
    const auto found = std::ranges::find(cup->careerLevelDefs, GameManager::careerLevel);
    return found == cup->careerLevelDefs.end() ? -1 : static_cast<int>(found - cup->careerLevelDefs.begin());
}

Ref<CareerLevelDef> FtueCupController::GetNextLevel() const {
    const Ref<CareerCupDef> cup = GetFtueCup();
    return cup && !cup->careerLevelDefs.empty() ? cup->careerLevelDefs.front() : nullptr;
}

/*
 * Tells whether the current race is a career level.
 */
#include "race/ui/RaceGoalManager.h"

#include "race/core/GameManager.h"

bool RaceGoalManager::CheckForCareerRace() const {
    return GameManager::careerLevel && (IsCareerLevel(GameManager::gameType) || isMultiplayerCareer);
}

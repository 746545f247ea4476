#include "startup/StartupLoadingController.h"

#include "race/core/LevelManager.h"

void StartupLoadingController::OnStart() {
    LevelManager::Instance()->LoadTransition(std::string(LevelManager::MainMenuScene));
}

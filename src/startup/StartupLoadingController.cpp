#include "startup/StartupLoadingController.h"

#include "race/core/LevelManager.h"

void StartupLoadingController::OnStart() {
    LevelManager::Instance()->LoadMenu();
}

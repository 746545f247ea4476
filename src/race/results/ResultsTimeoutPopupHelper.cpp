#include "race/results/ResultsTimeoutPopupHelper.h"

#include "core/InvokeHelper.h"
#include "race/core/LevelManager.h"
#include "ui/popups/PopupManager.h"

void ResultsTimeoutPopupHelper::OnEnable() {
    InvokeHelper::Invoke(
        [] {
            PopupManager::Instance()->ClosePopup();
            LevelManager::Instance()->LoadMenu();
        },
        1.5f);
}

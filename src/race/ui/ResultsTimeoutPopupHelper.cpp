/*
 * A second and a half after being enabled, closes the popup and loads the menu.
 */
#include "race/ui/ResultsTimeoutPopupHelper.h"

#include "core/InvokeHelper.h"
#include "race/core/LevelManager.h"
#include "ui/PopupManager.h"

void ResultsTimeoutPopupHelper::OnEnable() {
    InvokeHelper::Invoke(
        [] {
            PopupManager::Instance()->ClosePopup();
            LevelManager::Instance()->LoadMenu();
        },
        1.5f);
}

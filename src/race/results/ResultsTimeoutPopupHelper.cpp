/*
 * Each time it is enabled, this schedules one call 1.5 seconds ahead, which captures nothing and
 * so needs no member of the component by then.
 */
#include "race/results/ResultsTimeoutPopupHelper.h"

#include "core/InvokeHelper.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "ui/popups/PopupManager.h"

void ResultsTimeoutPopupHelper::OnEnable() {
    InvokeHelper::Invoke(
        [] {
            PopupManager::Instance()->ClosePopup();
            // They may have come after all.
            if (ResultsController::SortedResults.empty())
                LevelManager::Instance()->LoadMenu();
        },
        1.5f);
}

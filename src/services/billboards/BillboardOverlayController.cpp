/*
 * Enables and disables one `BillboardOccluder` as race events show or hide its element. `OnEnable`
 * sets the state for buttons and finished races, `OnStart` adds the handlers that depend on the
 * kind of element, and `OnDisable` removes the handlers of both. Without an occluder no handler is
 * added, which is what lets `Cover` and `Uncover` use it unchecked.
 */
#include "services/billboards/BillboardOverlayController.h"

#include "engine/describe/Description.h"
#include "race/camera/ResultsCameraController.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/tutorials/SteeringTutorialHelper.h"

void BillboardOverlayController::Describe(Description<BillboardOverlayController>& d) {
    d.Field("rectOverlayOccluder", &BillboardOverlayController::rectOverlayOccluder);
    d.Field("onlyOnResultsView", &BillboardOverlayController::onlyOnResultsView);
    d.Field("keepDisabledAfterFinish", &BillboardOverlayController::keepDisabledAfterFinish);
    d.Field("isSteeringOrDriftingTutorialText", &BillboardOverlayController::isSteeringOrDriftingTutorialText);
    d.Field("isIndicatorOrWeaponButton", &BillboardOverlayController::isIndicatorOrWeaponButton);
}

void BillboardOverlayController::OnEnable() {
    if (!rectOverlayOccluder)
        return;
    if (isIndicatorOrWeaponButton)
        Cover();
    const Ref<RaceController>& race = RaceController::Instance();
    // Has to come after `Cover`: a button that is enabled once the race is finished ends up
    // uncovered if `keepDisabledAfterFinish` is set.
    if (race && race->raceState == RaceState::FINISHED && keepDisabledAfterFinish)
        Uncover();
    LapCheck::OnOwnPlayerFinished.Add(this, &BillboardOverlayController::OnFinished);
    LevelManager::OnLevelLoaded.Add(this, &BillboardOverlayController::Uncover);
}

void BillboardOverlayController::OnStart() {
    if (!rectOverlayOccluder)
        return;
    // Returns before the countdown handler is added, which would otherwise mark a hint as covering
    // boards while its text is hidden.
    if (isSteeringOrDriftingTutorialText) {
        Uncover();
        SteeringTutorialHelper::OnTutorialTextStateChanged.Add(this, &BillboardOverlayController::OnTextStateChanged);
        return;
    }
    if (onlyOnResultsView) {
        Uncover();
        ResultsCameraController::PathingFinished.Add(this, &BillboardOverlayController::Cover);
    }
    // An element with no flag set is uncovered while players are awaited, covered from the
    // countdown on, and uncovered again by `OnFinished`.
    RaceController::OnWaitingForPlayers.Add(this, &BillboardOverlayController::Uncover);
    RaceController::OnCountdownStart.Add(this, &BillboardOverlayController::Cover);
}

void BillboardOverlayController::OnDisable() {
    LapCheck::OnOwnPlayerFinished.Remove(this, &BillboardOverlayController::OnFinished);
    LevelManager::OnLevelLoaded.Remove(this, &BillboardOverlayController::Uncover);
    SteeringTutorialHelper::OnTutorialTextStateChanged.Remove(this, &BillboardOverlayController::OnTextStateChanged);
    ResultsCameraController::PathingFinished.Remove(this, &BillboardOverlayController::Cover);
    RaceController::OnWaitingForPlayers.Remove(this, &BillboardOverlayController::Uncover);
    RaceController::OnCountdownStart.Remove(this, &BillboardOverlayController::Cover);
}

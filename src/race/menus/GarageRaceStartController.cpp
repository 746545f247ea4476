/*
 * Decides whether startRoot shows each time the component is enabled; a menu state that changes in
 * between is not followed.
 */
#include "race/menus/GarageRaceStartController.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"

void GarageRaceStartController::Describe(Description<GarageRaceStartController>& d) {
    d.Field("startRoot", &GarageRaceStartController::startRoot, Mark::Required);
}

void GarageRaceStartController::OnEnable() {
    startRoot->SetActive(MenuStateController::Instance()->HasGarageForward());
}

#include "ui/tutorial/MenuTutorialController.h"

#include "backend/data/Shared.h"
#include "progression/career/FtueCupController.h"

bool MenuTutorialController::FtueGatesActive() {
    return !FtueCupController::Instance()->IsFtueCupFinished() && !Shared::GetDisableFtueGates();
}

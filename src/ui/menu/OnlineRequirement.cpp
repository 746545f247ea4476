#include "ui/menu/OnlineRequirement.h"

#include "backend/client/OnlineChecker.h"
#include "engine/documents/Texts.h"
#include "ui/popups/PopupManager.h"

bool RequireBackend() {
    if (OnlineChecker::IsBackendConnected())
        return true;
    PopupManager::Instance()->ErrorPopup(Texts::Of("POPUP_ONLINE_REQUIRED_LEAGUE"));
    return false;
}

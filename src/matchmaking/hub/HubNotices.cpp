#include "matchmaking/hub/HubNotices.h"

#include "backend/data/SharedNewsPopupHelper.h"
#include "backend/player/User.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "progression/career/FtueCupController.h"
#include "startup/guards/MaintenanceManager.h"
#include "ui/popups/PopupManager.h"

namespace {

// Each tells whether it was due.

bool ShowAdminMessage(PopupManager& popups) {
    const std::shared_ptr<User> me = User::Me();
    if (me->AdminMessage.empty() || popups.IsPopupActive())
        return false;
    popups.TextPopup(me->AdminMessage, "")->EnableCloseButton(false);
    me->ResetAdminMessage();
    return true;
}

bool ShowNews(PopupManager& popups) {
    if (!SharedNewsPopupHelper::ShouldShowNews() || !FtueCupController::Instance()->IsFtueCupFinished())
        return false;
    popups.OpenPopup("SharedNewsPopup")->Get<SharedNewsPopupHelper>()->ShowNews();
    return true;
}

bool ShowLostConnection(PopupManager& popups) {
    constexpr std::string_view lostConnectionKey = "ShowDisconnectPopup";
    if (Settings::Int(lostConnectionKey) < 1)
        return false;
    if (!popups.IsPopupActive()) {
        Settings::Set(lostConnectionKey, 0);
        popups.ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"), Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    }
    return true;
}

bool ShowIncomingMaintenance(PopupManager& popups) {
    MaintenanceManager& maintenance = *MaintenanceManager::Instance();
    if (!maintenance.ShouldShowIncomingMaintenancePopup || popups.IsPopupActive())
        return false;
    maintenance.ShowIncomingMaintenancePopup();
    return true;
}

/// The most pressing first.
constexpr bool (*notices[])(PopupManager&) = {ShowAdminMessage, ShowNews, ShowLostConnection, ShowIncomingMaintenance};

} // namespace

void HubNotices::ShowMostPressing() {
    for (const auto show : notices)
        if (show(*PopupManager::Instance()))
            return;
}

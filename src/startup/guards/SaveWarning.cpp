/*
 * Watches the backend's responses and the local settings for a failed save, and holds the warning
 * back until the menu is quiet. Either source is enough, and one popup covers both.
 */
#include "startup/guards/SaveWarning.h"

#include "backend/client/Authorization.h"
#include "backend/client/Backend.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

bool SaveWarning::IsServerFull(const HttpRequest& request) {
    constexpr int insufficientStorage = 507;
    return request.ResponseCode == insufficientStorage;
}

std::pair<std::string_view, std::string_view> SaveWarning::Words(bool isServerFull) {
    // The friend's text needs both a full server and a given salt. A failed save of the settings
    // alone gets the plain one.
    const bool isAtFriends = isServerFull && !Authorization::givenSalt.empty();
    return {"ERRORPOPUP_TITLE_DISK_FULL",
            isAtFriends ? "ERRORPOPUP_CONTENT_DISK_FULL_FRIEND" : "ERRORPOPUP_CONTENT_DISK_FULL"};
}

void SaveWarning::OnCreate() {
    Backend::OnResponse.Add(this, &SaveWarning::OnResponse);
}

void SaveWarning::OnResponse(const HttpRequest& request) {
    // Only ever switched on: a later response that succeeds doesn't take back a warning that still
    // waits.
    isServerFull |= IsServerFull(request);
}

void SaveWarning::OnFrame() {
    if (isTold || !(isServerFull || Settings::HasSaveFailed()) || !IsMenuQuiet())
        return;
    isTold = true;
    const auto [title, text] = Words(isServerFull);
    PopupManager::Instance()->TextPopup(Texts::Of(text), Texts::Of(title));
}

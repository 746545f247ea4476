/*
 * Recognises a kick in a command's JSON, and turns its reason into an error popup followed by the
 * home menu.
 */
#include "net/room/KickNotice.h"

#include "core/Menus.h"
#include "engine/documents/Texts.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

std::optional<DisconnectReason> KickNotice::Read(const Message& message) {
    const Json* command = message.IsCommand() ? message.Json() : nullptr;
    // Other commands come through here too; without a `Kicked` that equals true they give no
    // reason.
    if (!command || (*command)["Kicked"] != Json(true))
        return std::nullopt;
    // Any reason but RACE_ACTIVE falls back to KICKED.
    return (*command)["Reason"] == Json("RACE_ACTIVE") ? DisconnectReason::RACE_ACTIVE : DisconnectReason::KICKED;
}

void KickNotice::Show(DisconnectReason reason) {
    PopupManager& popups = *PopupManager::Instance();
    if (reason == DisconnectReason::RACE_ACTIVE)
        popups.ErrorPopup(Texts::Of("ERRORPOPUP_CUSTOM_RACE_RACESTARTED"), Texts::Of("POPUP_TITLE_CANNOT_JOIN"));
    else
        popups.ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_KICKED"), Texts::Of("ERRORPOPUP_TITLE_KICKED"));
    MenuStateController::OpenMenu(Menus::home);
}

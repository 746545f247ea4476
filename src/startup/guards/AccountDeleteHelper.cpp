/*
 * Leads the player through deleting the account and shuts the game to them afterwards.
 * StartAccountDeletion asks for a yes, AskForName has the username typed, and DeleteIfNameIsRight
 * sends the request. Once that succeeds, OnDeleteAnswered stores a flag in the settings, which
 * CheckDeletedAccount reads before it opens the popup that ends in LeaveDeletedAccount.
 */
#include "startup/guards/AccountDeleteHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/Phrases.h"
#include "engine/device/Device.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "race/core/LevelManager.h"
#include "startup/guards/GameReloadHandler.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr std::string_view accountDeletedKey = "AccountDeleted";

void OnDeleteAnswered(HttpRequest& request) {
    if (!request.IsSuccess())
        return;
    // Stored only after the backend has agreed, and saved before the popup opens, so the flag
    // remains even if the game is closed with the popup unanswered.
    Settings::Set(accountDeletedKey, 1);
    Settings::Save();
    AccountDeleteHelper::CheckDeletedAccount();
}

void DeleteIfNameIsRight(const std::optional<std::string>& typed) {
    // An empty optional equals no name, so giving no text counts as a wrong name.
    if (typed != User::Me()->Username) {
        constexpr float readingTime = 5;
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("UI_DELETE_WRONG_NAME"), readingTime);
        return;
    }
    const std::string busy = Texts::Of("UI_DELETE_IN_PROGRESS");
    Backend::Instance()->DeleteUser(Backend::WithPopup(OnDeleteAnswered, Texts::Of("UI_DELETE_FAILED"), busy, busy));
}

void AskForName() {
    const std::string question = Texts::Format(Texts::Of("UI_DELETE_TYPE_NAME"), User::Me()->Username);
    PopupManager::Instance()
        ->InputPopup(question, Texts::Of("UI_DELETE_CONFIRM"), DeleteIfNameIsRight)
        ->SetPlainContentText(question);
}

// ReloadGame does nothing in the start-up scene, so the game has to quit there. Elsewhere the
// reload leads to that scene, without a login because the flag is set.
void LeaveDeletedAccount() {
    if (LevelManager::Instance()->IsStartup())
        Device::Quit();
    else
        GameReloadHandler::Instance()->ReloadGame();
}

} // namespace

void AccountDeleteHelper::StartAccountDeletion() {
    const auto onAnswer = [](bool isSure) {
        if (isSure)
            AskForName();
    };
    PopupManager::Instance()
        ->OpenPopup("AccountDeletePopup", {}, onAnswer)
        ->SetHeader(Texts::Of("UI_DELETE_ACCOUNT"))
        .SetContentText(Phrases::Paragraph(
            {Texts::Of("UI_WARNING"), Texts::Of("UI_DELETE_CANT_RECOVER"), Texts::Of("UI_DELETE_ARE_YOU_SURE")}));
}

bool AccountDeleteHelper::IsAccountDeleted() {
    return Settings::Int(accountDeletedKey) > 0;
}

bool AccountDeleteHelper::CheckDeletedAccount() {
    if (!IsAccountDeleted())
        return false;
    PopupManager::Instance()
        ->TextPopup(Texts::Of("UI_DELETE_CONTENT"), Texts::Of("UI_DELETE_SUCCESS"), [](bool) { LeaveDeletedAccount(); })
        ->SetOkButtonText(Texts::Upper(Texts::Of("BUTTON_EXIT")))
        .ForcedPopup(false, true);
    // Returned as soon as the popup is open, without waiting for its answer.
    return true;
}

/*
 * Turns the backend's verdicts into popups that hold the player back: banned, too old, or refused
 * as unauthorized. The handlers registered in OnAwake store a verdict in a field and show its
 * popup, and OnFrame shows it again when something else has removed it. Those popup methods ask
 * IsShowing first, which keeps the call in each frame from piling up copies. An optional update is
 * merely suggested and isn't put back.
 */
#include "startup/guards/IntegrityCheck.h"

#include "backend/client/Authorization.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/TextUtility.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "matchmaking/hub/HubNotices.h"
#include "progression/career/FtueCupController.h"
#include "race/core/LevelManager.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

// A popup is recognized by its translated header, so each verdict needs a title of its own; with a
// shared one, the first popup would keep the second from opening.
bool IsShowing(std::string_view headerKey) {
    return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent(Texts::Of(headerKey), "");
}

std::string UpdateMessage() {
    // A newer game from the store wouldn't cure an outdated server, so that case has its own text.
    if (Backend::Instance()->IsServerOutdated)
        return Texts::Of("POPUP_UPDATE_HOST_CONTENT");
    return Texts::Format(Texts::Of("POPUP_UPDATE_CONTENT"), Texts::Of("STORE_GOOGLE"));
}

} // namespace

void IntegrityCheck::OnAwake() {
    Backend::OnBackendUpdate.Add(this, &IntegrityCheck::OnBackendUpdate);
    Backend::OnUnauthorized.Add(this, &IntegrityCheck::OnUnauthorized);
    Backend::OnBanned.Add(this, &IntegrityCheck::OnBanned);
}

/// Any other popup takes the place of a verdict's, even the error of the very request that brought it, and the
/// start-up scene removes them all. So the gravest verdict is put back for as long as it stands.
void IntegrityCheck::OnFrame() {
    // The first match wins: with both isBanned and refusalCode set, only the ban is shown.
    if (isBanned)
        ShowBannedPopup();
    else if (isUpdateForced)
        ShowForcedUpdatePopup();
    else if (refusalCode)
        ShowUnauthorizedPopup();
}

bool IntegrityCheck::IsUpdateRequired() {
    return User::Me()->VersionResult == "UPDATE_REQUIRED" || Backend::Instance()->IsServerOutdated;
}

void IntegrityCheck::OnBackendUpdate() {
    const User& me = *User::Me();
    // "UP_TO_DATE" alone isn't enough to stop here: with an outdated server IsUpdateRequired is
    // true, and the player is told even though the game itself is current.
    if ((me.VersionResult == "UP_TO_DATE" && !IsUpdateRequired()) || !LevelManager::Instance()->IsMainMenu() ||
        !FtueCupController::Instance()->IsFtueCupFinished())
        return;
    Log::Info(fmt::format("Old version detected: {}, result: {}", me.Version, me.VersionResult));
    // Tests and clears the permission in one step. It comes after the checks above, so an answer
    // that arrives outside the main menu or before the cup is finished doesn't use it up.
    if (std::exchange(mayShowUpdatePopup, false))
        ShowUpdatePopup(IsUpdateRequired());
}

void IntegrityCheck::ShowUpdatePopup(bool force) {
    // Kept for OnFrame, which puts back the forced popup but not the optional one.
    isUpdateForced = force;
    if (force) {
        ShowForcedUpdatePopup();
        return;
    }
    // The home screen leaves this to us while the game is out of date.
    PopupManager::Instance()->TextPopup(UpdateMessage(), Texts::Of("POPUP_UPDATE_NEW"),
                                        [](bool) { HubNotices::SuggestSocialLogin(); });
    if (const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance())
        tutorial->InterruptTutorialStep();
}

void IntegrityCheck::ShowForcedUpdatePopup() {
    if (IsShowing("POPUP_UPDATE_NEW_REQUIRED"))
        return;
    const Ref<PopupController> popup =
        PopupManager::Instance()->TextPopup(UpdateMessage(), Texts::Of("POPUP_UPDATE_NEW_REQUIRED"));
    popup->ForcedPopup(false, true);
    // Without a store link, or when the server is what is outdated, the player has nothing to
    // install, so the button quits the game. Otherwise it opens the store, and since
    // isUpdateForced stays set, OnFrame brings the popup back afterwards.
    if (GetMarketURL().empty() || Backend::Instance()->IsServerOutdated)
        popup->SetOkButtonText(Texts::Of("BUTTON_EXIT")).SetCloseCallback([](bool) { Device::Quit(); });
    else
        popup->SetCloseCallback([](bool) { OpenStore(); });
}

// Android's address is built from the app's own id. Other platforms take the "Store" link from the
// shared data, and an empty result makes ShowForcedUpdatePopup offer the exit instead.
std::string IntegrityCheck::GetMarketURL() {
    if (Device::Platform() == "Android")
        return "market://details?id=" + Device::AppId();
    const std::string* link = Shared::sharedData().Links.Find("Store");
    return link ? *link : "";
}

void IntegrityCheck::OpenStore() {
    Device::OpenUrl(GetMarketURL());
}

void IntegrityCheck::OnUnauthorized(const std::string& code) {
    // Refusals are to be expected once the account is gone, and CheckDeletedAccount has its own
    // popup for that.
    if (AccountDeleteHelper::IsAccountDeleted())
        return;
    refusalCode = code;
    ShowUnauthorizedPopup();
}

void IntegrityCheck::ShowUnauthorizedPopup() {
    constexpr int codeSize = 80;
    // Decides title, text and button together: a wrong secret ends in quitting, any other refusal
    // in LogInAfresh.
    const bool isSecretWrong = Authorization::isSaltWrong;
    const char* title = isSecretWrong ? "ERRORPOPUP_TITLE_WRONG_SECRET" : "ERRORPOPUP_TITLE_UNAUTHORIZED";
    if (IsShowing(title))
        return;
    const auto small = [](std::string_view text) {
        return TextUtility::ColorText(text, TextUtility::LightBlueColor, codeSize);
    };
    // refusalCode must hold a value here. OnUnauthorized sets it before calling, and OnFrame calls
    // only when it is set.
    const std::string message = fmt::format(
        "{}\n\n{} {}", Texts::Of(isSecretWrong ? "ERRORPOPUP_CONTENT_WRONG_SECRET" : "ERRORPOPUP_CONTENT_UNAUTHORIZED"),
        small(Texts::Of("ERROR_POPUP_ERROR_CODE")), small(*refusalCode));
    const Ref<PopupController> popup = PopupManager::Instance()->ErrorPopup(message, Texts::Of(title));
    popup->ForcedPopup(false, true);
    if (isSecretWrong)
        popup->SetOkButtonText(Texts::Of("BUTTON_EXIT")).SetCloseCallback([](bool) { Device::Quit(); });
    else
        popup->SetCloseCallback([](bool) { Instance()->LogInAfresh(); });
}

void IntegrityCheck::LogInAfresh() {
    // Cleared first, or OnFrame would put the popup back while the new login is under way. Another
    // refusal sets it again.
    refusalCode.reset();
    // Should the login fail, the refused token must not pass for a good one.
    User::Me()->Token.clear();
    Backend::Instance()->Login();
    Scenes::Load(std::string(LevelManager::StartupScene));
}

void IntegrityCheck::OnBanned() {
    // Nothing here clears it, so the ban outlasts changes of scene for as long as this component
    // lives.
    isBanned = true;
    ShowBannedPopup();
}

void IntegrityCheck::ShowBannedPopup() {
    if (IsShowing("POPUP_TITLE_BANNED"))
        return;
    const std::string message = fmt::format("{}\nID: {}", Texts::Of("ERRORPOPUP_CONTENT_BANNED"), User::Me()->Id);
    PopupManager::Instance()->ErrorPopup(message, Texts::Of("POPUP_TITLE_BANNED"))->ForcedPopup(true, true);
}

#include "startup/guards/IntegrityCheck.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/TextUtility.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "progression/career/FtueCupController.h"
#include "race/core/LevelManager.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "ui/popups/PopupManager.h"

namespace {

void LogInAfresh() {
    // Should the login fail, the refused token must not pass for a good one.
    User::Me()->Token.clear();
    Backend::Instance()->Login();
    Scenes::Load(std::string(LevelManager::StartupScene));
}

} // namespace

void IntegrityCheck::OnAwake() {
    Backend::OnBackendUpdate.Add(this, &IntegrityCheck::OnBackendUpdate);
    Backend::OnUnauthorized.Add(this, &IntegrityCheck::OnUnauthorized);
    Backend::OnBanned.Add(this, &IntegrityCheck::OnBanned);
}

/// Any other popup would take the place of the ban's, and the start-up scene removes them all.
void IntegrityCheck::OnFrame() {
    if (isBanned)
        ShowBannedPopup();
}

bool IntegrityCheck::IsUpdateRequired() {
    return User::Me()->VersionResult == "UPDATE_REQUIRED";
}

void IntegrityCheck::OnBackendUpdate() {
    const User& me = *User::Me();
    if (me.VersionResult == "UP_TO_DATE" || !LevelManager::Instance()->IsMainMenu() ||
        !FtueCupController::Instance()->IsFtueCupFinished())
        return;
    Log::Info(fmt::format("Old version detected: {}, result: {}", me.Version, me.VersionResult));
    if (std::exchange(mayShowUpdatePopup, false))
        ShowUpdatePopup(IsUpdateRequired());
}

void IntegrityCheck::ShowUpdatePopup(bool force) {
    const Ref<PopupController> popup =
        PopupManager::Instance()->TextPopup(Texts::Format(Texts::Of("POPUP_UPDATE_CONTENT"), Texts::Of("STORE_GOOGLE")),
                                            Texts::Of(force ? "POPUP_UPDATE_NEW_REQUIRED" : "POPUP_UPDATE_NEW"));
    if (!force)
        return;
    popup->ForcedPopup(false, true);
    if (GetMarketURL().empty())
        popup->SetOkButtonText(Texts::Of("BUTTON_EXIT")).SetCloseCallback([](bool) { Device::Quit(); });
    else
        popup->SetCloseCallback([](bool) { OpenStore(); });
}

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
    constexpr int codeSize = 80;
    if (AccountDeleteHelper::IsAccountDeleted())
        return;
    const auto small = [](std::string_view text) {
        return TextUtility::ColorText(text, TextUtility::LightBlueColor, codeSize);
    };
    const std::string message = fmt::format("{}\n\n{} {}", Texts::Of("ERRORPOPUP_CONTENT_UNAUTHORIZED"),
                                            small(Texts::Of("ERROR_POPUP_ERROR_CODE")), small(code));
    if (const Ref<PopupController> popup = PopupManager::Instance()->ErrorPopup(
            message, Texts::Of("ERRORPOPUP_TITLE_UNAUTHORIZED"), [](bool) { LogInAfresh(); }))
        popup->ForcedPopup(false, true);
}

void IntegrityCheck::OnBanned() {
    isBanned = true;
    ShowBannedPopup();
}

void IntegrityCheck::ShowBannedPopup() {
    PopupManager& popups = *PopupManager::Instance();
    const std::string header = Texts::Of("POPUP_TITLE_BANNED");
    if (popups.IsPopupActiveWithHeaderAndContent(header, ""))
        return;
    popups.ErrorPopup(fmt::format("{}\nID: {}", Texts::Of("ERRORPOPUP_CONTENT_BANNED"), User::Me()->Id), header)
        ->ForcedPopup(true, true);
}

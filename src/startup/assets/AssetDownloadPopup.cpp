/*
 * Offers the on-demand pack with its size, has AssetDownloadManager fetch it and shows how that
 * goes. OnEnable resets the pieces and starts Offer, which asks for the size, subscribes to the
 * manager's events and then shows one of two buttons. The menu button leads to a progress bar,
 * which CompleteEvent either closes or turns into an offer to retry; the new player's button
 * raises OnDownloadOnDemandFTUE and leaves the bar hidden. Both go through BeginDownload.
 */
#include "startup/assets/AssetDownloadPopup.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "race/core/LevelManager.h"
#include "startup/Startup.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetDownloadUtility.h"
#include "ui/popups/PopupManager.h"

namespace {

// Runs the routine on the manager and not on the popup, so the download isn't tied to a popup that
// may be closed meanwhile.
void StartDownload() {
    AssetDownloadManager& manager = *AssetDownloadManager::Instance();
    manager.Start(manager.DownloadOnDemand());
}

} // namespace

void AssetDownloadPopup::Describe(Description<AssetDownloadPopup>& d) {
    d.Base<PopupController>();
    d.Field("menuOkButton", &AssetDownloadPopup::menuOkButton, Mark::Required);
    d.Field("ftueOkButton", &AssetDownloadPopup::ftueOkButton);
    d.Field("loadingBarContainer", &AssetDownloadPopup::loadingBarContainer, Mark::Required);
    d.Field("loadingIndicator", &AssetDownloadPopup::loadingIndicator, Mark::Required);
    d.Field("menuOkButtonText", &AssetDownloadPopup::menuOkButtonText, Mark::Required);
    d.Field("percentageText", &AssetDownloadPopup::percentageText, Mark::Required);
    d.Field("bytesText", &AssetDownloadPopup::bytesText, Mark::Required);
    d.Field("loadingBarHeader", &AssetDownloadPopup::loadingBarHeader, Mark::Required);
    d.Field("slider", &AssetDownloadPopup::slider, Mark::Required);
    d.Field("tutorialDude", &AssetDownloadPopup::tutorialDude, Mark::Required);
    d.Field("tutorialDudePointing", &AssetDownloadPopup::tutorialDudePointing);
    d.Field("tutorialDudeThumbsUp", &AssetDownloadPopup::tutorialDudeThumbsUp);
    d.Method("DownloadOnDemandMenu", &AssetDownloadPopup::DownloadOnDemandMenu);
    d.Method("DownloadOnDemandFTUE", &AssetDownloadPopup::DownloadOnDemandFTUE);
}

void AssetDownloadPopup::OnEnable() {
    // An earlier download may have left the thumbs-up sprite in place, so the pose is set again.
    tutorialDude->SetSprite(tutorialDudePointing);
    // Both buttons stay hidden until Offer knows the size and which kind of player is looking.
    for (const Ref<SceneObject>& piece : {loadingBarContainer, loadingIndicator, menuOkButton, ftueOkButton})
        piece->SetActive(false);
    // BeginDownload hides the content, so a popup that is enabled again has to bring it back.
    content->object->SetActive(true);
    Start(Offer());
}

Routine AssetDownloadPopup::Offer() {
    // The size comes first because the text quotes it and ShowProgress later uses it as the upper
    // limit for its byte figures.
    cachedTotalBytes = std::int64_t(co_await AssetDownloadUtility::GetCustomOnDemandSize());
    // The listening begins before a button is shown, so a download started from here can't report
    // anything unheard.
    AssetDownloadManager::Instance()->ProgressEvent.Add(this, &AssetDownloadPopup::ProgressEvent);
    AssetDownloadManager::Instance()->CompletionEvent.Add(this, &AssetDownloadPopup::CompleteEvent);

    // Only then does the start-up scene wait to take the player on.
    const bool isNewPlayer = LevelManager::Instance()->IsStartup() && Startup::IsFirstSession();
    // For example, 157286400 bytes come out as 150 megabytes.
    const std::string size = Texts::Number(AssetDownloadUtility::BytesToMegabytes(cachedTotalBytes), 2);
    SetContentText(Texts::Of(isNewPlayer ? "POPUP_DATA_DOWNLOAD_FTUE" : "POPUP_DATA_DOWNLOAD_MENU") + "\n\n" +
                   Texts::Format(Texts::Of("POPUP_DATA_DOWNLOAD_SIZE"), size));
    (isNewPlayer ? ftueOkButton : menuOkButton)->SetActive(true);
    menuOkButtonText->SetText(Texts::Of("BUTTON_DOWNLOAD"));
}

void AssetDownloadPopup::OnDisable() {
    // There may be no manager left to unsubscribe from by the time the popup is disabled.
    if (const Ref<AssetDownloadManager>& manager = AssetDownloadManager::Instance()) {
        manager->ProgressEvent.Remove(this, &AssetDownloadPopup::ProgressEvent);
        manager->CompletionEvent.Remove(this, &AssetDownloadPopup::CompleteEvent);
    }
}

void AssetDownloadPopup::DownloadOnDemandMenu() {
    loadingBarContainer->SetActive(true);
    loadingIndicator->SetActive(true);
    tutorialDude->SetSprite(tutorialDudeThumbsUp);
    loadingBarHeader->SetText(Texts::Of("POPUP_DATA_DOWNLOAD_PROGRESS"));
    // Fills the bar's texts before the first report arrives, and on a retry wipes the figures that
    // the failed attempt left.
    ShowProgress(0, 0, cachedTotalBytes);
    BeginDownload(*menuOkButton);
}

void AssetDownloadPopup::DownloadOnDemandFTUE() {
    // The download is started before the event is raised, so listeners that take the new player
    // onwards find it already asked for.
    BeginDownload(*ftueOkButton);
    OnDownloadOnDemandFTUE.Raise();
}

// Hides the pressed button so that it can't be pressed again during the download, and reports the
// click before the download starts.
void AssetDownloadPopup::BeginDownload(SceneObject& pressedButton) {
    content->object->SetActive(false);
    pressedButton.SetActive(false);
    PADFunnelStep.Raise("download_button_clicked");
    StartDownload();
}

// The fraction runs from 0 to 1, so 0.42 fills the bar to that share and reads "42%". Both byte
// figures are held between 0 and cachedTotalBytes, so the text never exceeds the size that was
// offered: with 100 megabytes offered, a report of 120 shows as 100.
void AssetDownloadPopup::ShowProgress(float fraction, std::int64_t downloadedBytes, std::int64_t totalBytes) {
    const auto megabytes = [this](std::int64_t bytes) {
        return Texts::Number(AssetDownloadUtility::BytesToMegabytes(std::clamp(bytes, {}, cachedTotalBytes)), 1);
    };
    slider->SetFill(fraction);
    percentageText->SetText(fmt::format("{:.0f}%", fraction * 100));
    bytesText->SetText(Texts::Format(Texts::Of("POPUP_DATA_DOWNLOAD_PROGRESS_BYTES"), megabytes(downloadedBytes),
                                     megabytes(totalBytes)));
}

void AssetDownloadPopup::ProgressEvent(DownloadStatus status) {
    ShowProgress(status.Percent(), status.DownloadedBytes, status.TotalBytes);
}

void AssetDownloadPopup::CompleteEvent(bool complete) {
    // A failure keeps the popup open and brings back the menu button that BeginDownload hid, now
    // labelled as a retry. The bar keeps its last figures until the next press.
    if (!complete) {
        menuOkButtonText->SetText(Texts::Of("BUTTON_RETRY"));
        loadingBarHeader->SetText(Texts::Of("POPUP_DATA_DOWNLOAD_FAILED"));
        menuOkButton->SetActive(true);
        loadingIndicator->SetActive(false);
        return;
    }
    PopupManager::Instance()->ClosePopup();
    LevelManager& levels = *LevelManager::Instance();
    // An existing home screen only has to be enabled. Without one, a returning player in the
    // start-up scene is taken to the main menu, and in all other cases nothing more happens here.
    if (const Ref<MultiplayerMenuController>& home = MultiplayerMenuController::Instance()) {
        home->Enable();
        return;
    }
    Log::Info("On Demand Download complete but not in menu.");
    // A new player's way on is the start-up scene's business, also when the pack is there at once.
    if (levels.IsStartup() && !Startup::IsFirstSession())
        levels.LoadTransition(std::string(LevelManager::MainMenuScene));
}

void ForceDownloadButton::Describe(Description<ForceDownloadButton>& d) {
    d.Method("ForceDownload", &ForceDownloadButton::ForceDownload);
}

void ForceDownloadButton::ForceDownload() {
    // The popup first, so that it hears of a download that ends at once.
    PopupManager::Instance()->OpenPopup("DownloadingAssetsPopup");
    // DownloadOnDemand joins a download that is already running, so pressing the button again
    // doesn't start a second one.
    StartDownload();
}

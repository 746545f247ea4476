#pragma once

#include "ui/popups/PopupController.h"

class Image;
class Sprite;
struct DownloadStatus;

/// Asks the player to download the on-demand pack. A new player goes on at once while it downloads; any other watches
/// it here, and can try again when it fails.
class AssetDownloadPopup : public PopupController {
public:
    /// A new player has agreed.
    static inline Event<> OnDownloadOnDemandFTUE;
    /// With "download_button_clicked".
    static inline Event<std::string> PADFunnelStep;

    static void Describe(Description<AssetDownloadPopup>& d);

    void OnEnable() override;
    void OnDisable() override;

    void DownloadOnDemandMenu();
    void DownloadOnDemandFTUE();

private:
    Routine Offer();
    void BeginDownload(SceneObject& pressedButton);
    void ShowProgress(float fraction, std::int64_t downloadedBytes, std::int64_t totalBytes);
    void ProgressEvent(DownloadStatus status);
    void CompleteEvent(bool complete);

    Ref<SceneObject> menuOkButton, ftueOkButton, loadingBarContainer, loadingIndicator;
    Ref<Text> menuOkButtonText, percentageText, bytesText, loadingBarHeader;
    Ref<Image> slider, tutorialDude;
    Ref<Sprite> tutorialDudePointing, tutorialDudeThumbsUp;

    std::int64_t cachedTotalBytes = 0;
};

/// For a button that starts the download by hand.
class ForceDownloadButton : public Component {
public:
    static void Describe(Description<ForceDownloadButton>& d);

    void ForceDownload();
};

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "services/platform/InstallAttribution.h"

#include <string>

class PopupController;

/// Decides when the game may leave the start-up scene, and where to. It waits for the login, shows what stands in the
/// way of it, and leads a new player through consent, sign-in, download and the choice of a driver.
class StartupLoadingController : public Component {
public:
    struct Conversion {
        std::string clickTime, installTime, mediaSource, campaign, httpReferrer, isFirstSession;
    };

    /// Just before a new player is asked to download.
    static inline Event<> OnHandleDownloadingAssetsPopup;
    /// Tells the key and the value in the link.
    static inline Event<std::string, std::string> OnInstallDeepLinkRewardClaimed;
    static inline Event<Conversion> OnCrossPromotionInstall;

    static void Describe(Description<StartupLoadingController>& d);
    void OnStart() override;
    void OnDestroy() override;

    /// Checks until the game starts. What holds it up for long is told by a popup.
    void BeginOnlineCheck();
    /// The same, and asks the backend again for what is missing.
    void RestartOnlineCheck(bool refreshShared);

    bool requireOnlineCheck = true;
    bool requireSocialCheck = true;
    bool requireMaintenanceCheck = true;
    /// In seconds. After the timeout come `maxRequestRetries` more passes, and then the error.
    float onlineCheckInterval = 0.5f;
    float onlineCheckTimeout = 15;
    int maxRequestRetries = 10;
    /// The parameter of an install link that names its gift.
    std::string expectedDeeplinkKey = "kart_skin_id";

private:
    Routine OnlineCheck();
    /// False if nothing speaks against a start.
    bool ShowVerdict();
    bool IsReadyToStart() const;
    bool IsSocialLoginPending() const;
    void AskWhoInvited();
    void ShowTimeout();

    void ShowMaintenancePopup(bool isScheduledMaintenance);
    static std::string MaintenanceText();
    Routine CountMaintenanceDown(Ref<PopupController> popup);
    void OnSharedUpdated();

    void StartGame();
    void SocialLoginAuthenticationFinished();
    void SocialLoginAuthenticationFailed();
    static bool HasPlayerAuthenticatedWithValidSocialId();
    void OpenFtuePopups();
    static void HandleDownloadingAssetsPopup();
    void OfferDriverChoice();
    void HandleLoadingFirstSessionScene();

    void ReadDeepLinks();
    static void HandleDirectDeepLinkSuccess(const InstallAttribution::Values& values);
    void HandleDeferredDeepLinkSuccess(const InstallAttribution::Values& values);
    /// False if no link has brought one.
    bool ShowDeeplinkReward();
    void ClaimDeeplinkReward();
    static void ReportConversion();

    void LoadFirstScene();
    void BeginFirstSession();
    Routine BeginLaterSession();

    RoutineHandle check, countdown;
    /// Stands until the next scene is there.
    Ref<PopupController> waitingPopup;
    std::string deeplinkValue;
    bool wasFirstSessionOnStartup = false;
    bool wasSharedLoadedOnStartup = false;
    bool hasSocialLoginAuthenticationFailed = false;
    bool hasOpenedFtuePopups = false;
    bool isUpdateRequired = false;
    bool isShowingMaintenance = false;
};

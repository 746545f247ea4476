#include "services/consent/ConsentPopupHelper.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/Toggle.h"
#include "services/consent/AppTrackingManager.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"
#include "startup/guards/EulaUtility.h"
#include "ui/keys/KeyPointer.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* privacyPolicyLink = "PrivacyPolicy";
constexpr const char* termsLink = "Eula";

void OfferLink(const Ref<SceneObject>& button, const std::string& name) {
    if (button)
        button->SetActive(Shared::sharedData().Links.Find(name) != nullptr);
}

void OpenLink(const std::string& name, std::string_view errorIfMissing) {
    if (const std::string* address = Shared::sharedData().Links.Find(name))
        Device::OpenUrl(*address);
    else
        Log::Error(errorIfMissing);
}

} // namespace

void ConsentPopupHelper::Describe(Description<ConsentPopupHelper>& d) {
    d.Field("exitButton", &ConsentPopupHelper::exitButton);
    d.Field("privacyPolicyButton", &ConsentPopupHelper::privacyPolicyButton);
    d.Field("termsOfServiceButton", &ConsentPopupHelper::termsOfServiceButton);
    d.Field("continueButton", &ConsentPopupHelper::continueButton, Mark::Required);
    d.Field("acceptToggle", &ConsentPopupHelper::acceptToggle, Mark::Required);
    d.Field("showPersonalizedAdsAfterAccepting", &ConsentPopupHelper::showPersonalizedAdsAfterAccepting);
    d.Method("OnPrivacyPolicyButton", &ConsentPopupHelper::OnPrivacyPolicyButton);
    d.Method("OnTermsOfServiceButton", &ConsentPopupHelper::OnTermsOfServiceButton);
    d.Method("OnExitButton", &ConsentPopupHelper::OnExitButton);
    d.Method("OnAcceptToggle", &ConsentPopupHelper::OnAcceptToggle);
    d.Method("OnClick", &ConsentPopupHelper::OnClick);
}

void ConsentPopupHelper::OnEnable() {
    ShowButtons(true);
    OfferLink(privacyPolicyButton, privacyPolicyLink);
    OfferLink(termsOfServiceButton, termsLink);
    acceptToggle->SetOn(false);
    OnAcceptToggle();
}

void ConsentPopupHelper::ShowButtons(bool shown) {
    Get<PopupController>()->EnableOkButton(shown);
    if (exitButton)
        exitButton->SetActive(shown);
}

void ConsentPopupHelper::OnPrivacyPolicyButton() {
    OpenLink(privacyPolicyLink, "Privacy policy link invalid!");
}

void ConsentPopupHelper::OnTermsOfServiceButton() {
    OpenLink(termsLink, "EULA link invalid!");
}

void ConsentPopupHelper::OnExitButton() {
    Device::Quit();
}

void ConsentPopupHelper::OnAcceptToggle() {
    continueButton->SetInteractable(acceptToggle->IsOn());
    KeyPointer::Offer(acceptToggle->IsOn() ? Ref<Control>(continueButton) : acceptToggle);
}

void ConsentPopupHelper::OnClick() {
    ShowButtons(false);
    PopupManager::Instance()->ClosePopup();
    // First, since some of those who hear of it may only then begin.
    EulaUtility::SetLatestEulaAsAccepted();
    OnPrivacyPolicyAccepted.Raise();
    if (showPersonalizedAdsAfterAccepting)
        OpenPersonalizedAdsPopup();
}

/// A player who has answered the system isn't asked again.
void ConsentPopupHelper::OpenPersonalizedAdsPopup() {
    const bool isDenied = AppTrackingManager::HasDeniedOrRestrictedAppTracking();
    if (isDenied || (AppTrackingManager::IsAppTrackingAuthorizationRequiredOnSystem() &&
                     AppTrackingManager::HasAuthorizedAppTracking()))
        PersonalizedAdsPopupHelper::Answer(!isDenied);
    else
        PopupManager::Instance()->OpenPopup("PersonalizedAdsPopup");
}

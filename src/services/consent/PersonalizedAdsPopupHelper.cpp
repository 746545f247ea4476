#include "services/consent/PersonalizedAdsPopupHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "race/core/LevelManager.h"
#include "startup/Startup.h"
#include "ui/popups/PopupManager.h"

void PersonalizedAdsPopupHelper::Describe(Description<PersonalizedAdsPopupHelper>& d) {
    d.Field("moreInfoButton", &PersonalizedAdsPopupHelper::moreInfoButton);
    d.Field("declineButton", &PersonalizedAdsPopupHelper::declineButton);
    d.Method("OnClick", &PersonalizedAdsPopupHelper::OnClick);
    d.Method("DeclinePersonalizedAdsButton", &PersonalizedAdsPopupHelper::DeclinePersonalizedAdsButton);
    d.Method("OnMoreInfoButton", &PersonalizedAdsPopupHelper::OnMoreInfoButton);
}

void PersonalizedAdsPopupHelper::Answer(bool isAccepted) {
    PopupManager& popups = *PopupManager::Instance();
    // In any other scene no sign-in follows, and nobody would end the wait.
    if (Startup::IsFirstSession() && LevelManager::Instance()->IsStartup())
        popups.WaitingPopup(Texts::Of("POPUP_ACCOUNT_SEARCH"), Texts::Of("LOADINGSCREEN_INDICATOR_LOADING"));
    else
        popups.ClosePopup();
    (isAccepted ? OnPersonalizedAdsAccepted : OnPersonalizedAdsDeclined).Raise();
}

void PersonalizedAdsPopupHelper::OnEnable() {
    ShowAnswers(true);
    if (moreInfoButton)
        moreInfoButton->SetActive(true);
    OnPersonalizedAdsSuggested.Raise();
}

void PersonalizedAdsPopupHelper::ShowAnswers(bool shown) {
    Get<PopupController>()->EnableOkButton(shown);
    if (declineButton)
        declineButton->SetActive(shown);
}

void PersonalizedAdsPopupHelper::OnClick() {
    ShowAnswers(false);
    if (moreInfoButton)
        moreInfoButton->SetActive(false);
    Answer(true);
}

void PersonalizedAdsPopupHelper::DeclinePersonalizedAdsButton() {
    ShowAnswers(false);
    Answer(false);
}

void PersonalizedAdsPopupHelper::OnMoreInfoButton() {
    // One popup shows at a time, and the question is still open.
    const auto askAgain = [](bool) { PopupManager::Instance()->OpenPopup("PersonalizedAdsPopup"); };
    PopupManager::Instance()->OpenPopup("PersonalizedAdsInfoPopup", {}, askAgain);
}

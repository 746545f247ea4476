#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Button;
class Toggle;

/// Asks the player to accept the privacy policy and the terms, beside the `PopupController` of its popup.
class ConsentPopupHelper : public Component {
public:
    static inline Event<> OnPrivacyPolicyAccepted;

    static void Describe(Description<ConsentPopupHelper>& d);
    void OnEnable() override;

    void OnPrivacyPolicyButton();
    void OnTermsOfServiceButton();
    void OnExitButton();
    void OnAcceptToggle();
    void OnClick();

private:
    void ShowButtons(bool shown);
    static void OpenPersonalizedAdsPopup();

    /// These three may be missing. The last two show only while the game data has their link.
    Ref<SceneObject> exitButton, privacyPolicyButton, termsOfServiceButton;
    Ref<Button> continueButton;
    Ref<Toggle> acceptToggle;
    bool showPersonalizedAdsAfterAccepting = true;
};

#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

/// Asks whether ads may be personalised, beside the `PopupController` of its popup.
class PersonalizedAdsPopupHelper : public Component {
public:
    static inline Event<> OnPersonalizedAdsAccepted;
    static inline Event<> OnPersonalizedAdsDeclined;
    static inline Event<> OnPersonalizedAdsSuggested;

    static void Describe(Description<PersonalizedAdsPopupHelper>& d);
    /// Raises the event for that answer. A new player then waits for the sign-in that follows it.
    static void Answer(bool isAccepted);

    void OnEnable() override;

    void OnClick();
    void DeclinePersonalizedAdsButton();
    void OnMoreInfoButton();

private:
    void ShowAnswers(bool shown);

    /// Both may be missing.
    Ref<SceneObject> moreInfoButton, declineButton;
};

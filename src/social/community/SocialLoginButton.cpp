/*
 * Signs the player in or out at a press and keeps the label in step with the sign-in service. A
 * sign-in answers later, through OnSignedIn, which raises OnLogin first and then refreshes what
 * depends on the player's record. Signing out raises OnLogin with false at once.
 */
#include "social/community/SocialLoginButton.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageController.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "startup/Startup.h"
#include "ui/tutorial/MenuTutorialController.h"

void SocialLoginButton::Describe(Description<SocialLoginButton>& d) {
    d.Field("label", &SocialLoginButton::label, Mark::Required);
    d.Field("OnLogin", &SocialLoginButton::OnLogin);
    d.Method("OnClick", &SocialLoginButton::OnClick);
}

void SocialLoginButton::OnCreate() {
    object->SetActive(Services::signIn->IsAvailable());
}

// The timer starts at 0.005, so the label is set almost at once, and then about once a second
// rather than each frame.
void SocialLoginButton::OnFrame() {
    refreshTimer -= Time::RealDelta();
    if (refreshTimer > 0)
        return;
    refreshTimer = 1;
    label->SetText(Texts::Of(Services::signIn->IsAuthenticated() ? "BUTTON_LOGOUT" : "BUTTON_LOGIN"));
}

void SocialLoginButton::OnClick() {
    if (Services::signIn->IsAuthenticated()) {
        Startup::Instance()->SocialLogout();
        OnLogin.Raise(false);
        return;
    }
    // The button may be gone when the answer comes, so the callback holds a Ref and checks it.
    Startup::Instance()->SocialLogin([self = Ref(this)](bool isLoggedIn) {
        if (self)
            self->OnSignedIn(isLoggedIn);
    });
}

void SocialLoginButton::OnSignedIn(bool isLoggedIn) {
    // A player who isn't authenticated gives true, even when isLoggedIn is false.
    OnLogin.Raise((isLoggedIn && !Startup::HasUsedSocialLogin()) || !Services::signIn->IsAuthenticated());
    if (!isLoggedIn)
        return;
    // It may be another player's record now.
    if (const Ref<GarageController>& garage = GarageController::Instance())
        garage->kartSelector->ShowSelectedKart();
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    if (tutorial && (tutorial->IsTutorial() || tutorial->IsTutorialStep())) {
        tutorial->InterruptTutorialStep();
        tutorial->EndTutorial(false);
    }
}

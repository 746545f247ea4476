#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Text;

/// Signs the player in to the platform's own account, or out of it. It hides where there is none.
class SocialLoginButton : public Component {
public:
    static void Describe(Description<SocialLoginButton>& d);

    void OnCreate() override;
    void OnFrame() override;
    void OnClick();

    /// A press has been answered. True if the player isn't signed in although the backend has let them in.
    Event<bool> OnLogin;

private:
    void OnSignedIn(bool isLoggedIn);

    Ref<Text> label;
    float refreshTimer = 0.005f;
};

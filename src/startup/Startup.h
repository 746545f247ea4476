#pragma once

#include "core/SingletonBehaviour.h"

/// Logs the player in: when the first game data has come, after the platform's sign-in, and after a matched race. From
/// then on it repeats each login that fails, whoever has asked for it. It also tells whether the player is new.
class Startup : public SingletonBehaviour<Startup> {
public:
    /// The platform has accepted the player, and the login that follows has been answered in whichever way.
    static inline Event<> SocialLoginAuthenticationFinished;
    /// Comes before the login that follows.
    static inline Event<> SocialLoginAuthenticationFailed;

    void OnAwake() override;

    static bool HasUsedSocialLogin();
    static void SetHasUsedSocialLogin(bool used);
    /// The player has neither raced on this device nor brought an account with enough trophies.
    static bool IsFirstSession();
    static void NoteFirstSession();

    /// Signs in first if the player has done so before.
    void Login();
    /// Signs in to the platform, and logs in whatever that says. `callback` is told whether the login succeeded.
    void SocialLogin(std::function<void(bool)> callback = {});
    void SocialLogout();

private:
    Routine SignInAndLogIn(std::function<void(bool)> callback);
    void OnSharedLoaded();
    void OnLogin(bool success);
    void OnPersonalizedAdsSelectionConfirmed();
    void OnGameFinished();
    /// Nobody is logged in, nor about to be, and nothing speaks against it.
    bool IsLoginMissing() const;
    Routine RepeatFailedLogins();

    RoutineHandle signingIn;
};

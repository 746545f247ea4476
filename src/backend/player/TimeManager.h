#pragma once

#include "core/SingletonBehaviour.h"

/// Counts how long the player has been in the game after a login, over all runs, in "TimeStats" of the user data.
class TimeManager : public SingletonBehaviour<TimeManager> {
public:
    void OnAwake() override;
    void OnFrame() override;

    /// 0 before the first login.
    int GetTotalTimePlayedSeconds();

private:
    void OnLogin(bool success);
    void SetTotalTimePlayedToUserData();

    /// All of these are seconds.
    double totalTimePlayed = 0;
    double sessionTimePlayedSinceLastSync = 0;
    double userDataSyncDelayCounter = 0;
    bool hasLoggedIn = false;
};

#include "backend/player/TimeManager.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/math/Scalars.h"
#include "engine/time/Time.h"

namespace {

constexpr const char* timeStatsKey = "TimeStats";
constexpr const char* totalKey = "TotalTimePlayed";
constexpr double timeStatsSyncDelay = 1, userDataSyncDelay = 30;

} // namespace

void TimeManager::OnAwake() {
    Backend::OnLogin.Add(this, &TimeManager::OnLogin);
    Backend::OnBackendUpdate.Add(this, &TimeManager::SetTotalTimePlayedToUserData);
    Backend::OnAccountSwitched.Add(this, [this] { hasLoggedIn = false; });
}

void TimeManager::OnFrame() {
    if (!hasLoggedIn)
        return;
    sessionTimePlayedSinceLastSync += Time::RealDelta();
    userDataSyncDelayCounter += Time::RealDelta();
}

void TimeManager::OnLogin(bool success) {
    if (!success || hasLoggedIn)
        return;
    totalTimePlayed = User::Me()->UserData[timeStatsKey].Get(totalKey, 0);
    sessionTimePlayedSinceLastSync = 0;
    hasLoggedIn = true;
}

int TimeManager::GetTotalTimePlayedSeconds() {
    SetTotalTimePlayedToUserData();
    return hasLoggedIn ? RoundToInt(totalTimePlayed) : 0;
}

/// The record gets the time with each call, but only marks itself for saving now and then: each save brings a record,
/// and that leads here again.
void TimeManager::SetTotalTimePlayedToUserData() {
    if (!hasLoggedIn || sessionTimePlayedSinceLastSync < timeStatsSyncDelay)
        return;
    totalTimePlayed += std::exchange(sessionTimePlayedSinceLastSync, 0);
    User& me = *User::Me();
    me.UserData.Set(timeStatsKey, Json::Object({{totalKey, RoundToInt(totalTimePlayed)}}));
    if (userDataSyncDelayCounter > userDataSyncDelay) {
        userDataSyncDelayCounter = 0;
        me.HasUserDataChanged = true;
    }
}

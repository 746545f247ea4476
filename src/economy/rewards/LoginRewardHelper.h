#pragma once

#include <string>

/// Remembers the reward that a login brought, until it has been shown.
class LoginRewardHelper {
public:
    /// Empty when there is none.
    static std::string ReceivedLoginReward();
    /// An empty id leaves the stored one in place.
    static void SetReceivedLoginReward(const std::string& rewardId);
};

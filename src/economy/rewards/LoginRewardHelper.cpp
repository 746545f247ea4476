#include "economy/rewards/LoginRewardHelper.h"

#include "engine/documents/Settings.h"

namespace {

constexpr std::string_view rewardKey = "loginRewardId";

} // namespace

std::string LoginRewardHelper::ReceivedLoginReward() {
    return Settings::Text(rewardKey);
}

void LoginRewardHelper::SetReceivedLoginReward(const std::string& rewardId) {
    if (rewardId.empty())
        return;
    Settings::Set(rewardKey, rewardId);
    Settings::Save();
}

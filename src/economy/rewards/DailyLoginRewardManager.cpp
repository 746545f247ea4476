#include "economy/rewards/DailyLoginRewardManager.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/documents/Settings.h"
#include "engine/time/LocalTime.h"
#include "engine/time/Time.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr std::string_view viewedKey = "DAILY_REWARD_VIEWED";

struct DailyLoginRewardChestResponse {
    DateTime StartDate;
    std::vector<std::string> RewardChestNames;
    int ClaimStatus = 0;

    static void Describe(Description<DailyLoginRewardChestResponse>& d) {
        d.Field("StartDate", &DailyLoginRewardChestResponse::StartDate);
        d.Field("RewardChestNames", &DailyLoginRewardChestResponse::RewardChestNames);
        d.Field("ClaimStatus", &DailyLoginRewardChestResponse::ClaimStatus);
    }
};

} // namespace

void DailyLoginRewardManager::OnAwake() {
    Backend::OnLogin.Add(this, &DailyLoginRewardManager::OnLogin);
    if (Backend::HasLoggedIn())
        OnLogin(true);
}

void DailyLoginRewardManager::OnLogin(bool succeeded) {
    if (succeeded && User::Me()->SkillRating >= Shared::sharedData().DailyRewards.StartRank)
        GetDailyLoginRewardChestsAndStatuses();
}

void DailyLoginRewardManager::GetDailyLoginRewardChestsAndStatuses() {
    Backend::Instance()->CheckDailyLoginRewardStatus([self = Ref(this)](HttpRequest& reply) {
        if (!self || !reply.IsSuccess() || reply.Response().empty())
            return;
        auto status = JsonExtensions::ParseJson<DailyLoginRewardChestResponse>(reply.Response());
        if (!status)
            return;
        self->cycleStartDate = status->StartDate;
        self->rewardChestNames = std::move(status->RewardChestNames);
        self->rewardClaimStatus = status->ClaimStatus;
        OnStatusReceived.Raise();
    });
}

int DailyLoginRewardManager::Today() const {
    const TimeSpan passed = LocalTimeOf(Time::UtcNow()).Date() - LocalTimeOf(cycleStartDate).Date();
    return static_cast<int>(passed.ticks / TimeSpan::ticksPerDay);
}

bool DailyLoginRewardManager::IsIndexClaimed(int index) const {
    return (rewardClaimStatus >> index & 1) != 0;
}

bool DailyLoginRewardManager::HasUnclaimedRewards() const {
    const int last = std::min(Today(), static_cast<int>(rewardChestNames.size()) - 1);
    for (int day = 0; day <= last; ++day)
        if (!IsIndexClaimed(day))
            return true;
    return false;
}

std::string DailyLoginRewardManager::TodaysDate() {
    const DateTime::Calendar today = LocalTimeOf(Time::UtcNow()).ToCalendar();
    return fmt::format("{:02}/{:02}/{:04} 00:00:00", today.month, today.day, today.year);
}

bool DailyLoginRewardManager::CanShowPopup() const {
    // Once its week is over, the server begins a new one.
    return Today() < std::ssize(rewardChestNames) && HasUnclaimedRewards() && Settings::Text(viewedKey) != TodaysDate();
}

void DailyLoginRewardManager::ShowRewardPopup() {
    Settings::Set(viewedKey, TodaysDate());
    Settings::Save();
    PopupManager::Instance()->OpenPopup("DailyRewardPopup");
}

void DailyLoginRewardManager::OnClaimEnded(bool succeeded) {
    // Until the server has told what is left, there is nothing to show.
    if (succeeded || !OnlineChecker::IsBackendAvailable()) {
        rewardChestNames.clear();
        Settings::Remove(viewedKey);
    }
    GetDailyLoginRewardChestsAndStatuses();
}

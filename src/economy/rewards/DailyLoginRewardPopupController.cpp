#include "economy/rewards/DailyLoginRewardPopupController.h"

#include "backend/client/Backend.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "economy/rewards/DailyLoginRewardManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/LocalTime.h"
#include "engine/time/Time.h"
#include "services/ads/AdButton.h"
#include "ui/popups/PopupManager.h"

namespace {

std::string TimeUntilMidnight() {
    constexpr int minutesAnHour = 60, minutesADay = 24 * minutesAnHour;
    const DateTime now = LocalTimeOf(Time::UtcNow());
    const int minutes = minutesADay - 1 - static_cast<int>((now - now.Date()).TotalMinutes());
    return Texts::Format(Texts::Of("DAILY_REWARD_CARD_EXPIRES_TIME"), minutes / minutesAnHour, minutes % minutesAnHour);
}

} // namespace

void DailyRewardCardController::Describe(Description<DailyRewardCardController>& d) {
    d.Field("missedDayButton", &DailyRewardCardController::missedDayButton, Mark::Required);
    d.Field("dayText", &DailyRewardCardController::dayText, Mark::Required);
    d.Field("timeText", &DailyRewardCardController::timeText, Mark::Required);
    d.Field("rewardIcon", &DailyRewardCardController::rewardIcon, Mark::Required);
    d.Field("claimableParent", &DailyRewardCardController::claimableParent, Mark::Required);
    d.Field("claimedParent", &DailyRewardCardController::claimedParent, Mark::Required);
    d.Field("missedParent", &DailyRewardCardController::missedParent, Mark::Required);
    d.Field("upcomingParent", &DailyRewardCardController::upcomingParent, Mark::Required);
}

void DailyRewardCardController::Show(int day, State state, const Ref<Sprite>& icon) {
    dayText->SetText(Texts::Format(Texts::Of("DAILY_REWARD_DAY_OF_REWARD"), day + 1));
    rewardIcon->SetSprite(icon);
    claimableParent->SetActive(state == State::Claimable);
    claimedParent->SetActive(state == State::Claimed);
    missedParent->SetActive(state == State::Missed);
    upcomingParent->SetActive(state == State::Upcoming || state == State::NextUpcoming);
    if (state == State::Claimable)
        timeText->SetText(Texts::Of("DAILY_REWARD_CARD_EXPIRES") + "\n" + TimeUntilMidnight());
    else if (state == State::NextUpcoming)
        timeText->SetText(Texts::Of("DAILY_REWARD_CARD_NEXT_REWARD") + "\n" + TimeUntilMidnight());
    else
        timeText->SetText("");
}

void DailyLoginRewardPopupController::Describe(Description<DailyLoginRewardPopupController>& d) {
    d.Field("rewardCards", &DailyLoginRewardPopupController::rewardCards);
    d.Field("claimNowText", &DailyLoginRewardPopupController::claimNowText, Mark::Required);
    d.Field("tapAnywhereToContinueText", &DailyLoginRewardPopupController::tapAnywhereToContinueText, Mark::Required);
    d.Method("OnClick", &DailyLoginRewardPopupController::OnClick);
}

void DailyLoginRewardPopupController::OnEnable() {
    DailyLoginRewardManager::OnStatusReceived.Add(this, &DailyLoginRewardPopupController::UpdateRewardCards);
    UpdateRewardCards();
}

void DailyLoginRewardPopupController::OnDisable() {
    DailyLoginRewardManager::OnStatusReceived.Remove(this, &DailyLoginRewardPopupController::UpdateRewardCards);
}

void DailyLoginRewardPopupController::UpdateRewardCards() {
    using State = DailyRewardCardController::State;
    const DailyLoginRewardManager& calendar = *DailyLoginRewardManager::Instance();
    const int today = calendar.Today();
    const bool isClaimable = today < std::ssize(calendar.RewardChestNames()) && !calendar.IsIndexClaimed(today);
    currentClaimableChestIndex = isClaimable ? today : -1;
    const auto stateOf = [&](int day) {
        if (calendar.IsIndexClaimed(day))
            return State::Claimed;
        if (day <= today)
            return day == today ? State::Claimable : State::Missed;
        return day == today + 1 && !isClaimable ? State::NextUpcoming : State::Upcoming;
    };

    const auto claim = [this](int day, const std::string&) { TryClaimDailyReward(day); };
    rewardCards.Clear();
    for (int day = 0; const std::string& chest : calendar.RewardChestNames()) {
        DailyRewardCardController& card = *rewardCards.Add<DailyRewardCardController>();
        card.Show(day, stateOf(day), ChestManager::Instance()->GetChestSprite(chest));
        card.missedDayButton->SetAdWatchedAction(claim, day, chest);
        ++day;
    }
    claimNowText->SetActive(isClaimable);
    tapAnywhereToContinueText->SetActive(!isClaimable);
}

void DailyLoginRewardPopupController::OnClick() {
    if (currentClaimableChestIndex >= 0)
        return TryClaimDailyReward(currentClaimableChestIndex);
    PopupManager::Instance()->ClosePopup();
}

void DailyLoginRewardPopupController::TryClaimDailyReward(int claimIndex) {
    const Ref<DailyLoginRewardManager> calendar = DailyLoginRewardManager::Instance();
    const bool isToday = claimIndex == currentClaimableChestIndex;
    const auto call = isToday ? &Backend::ClaimDailyLoginReward : &Backend::ClaimMissedLoginReward;
    const ChestClaim claim{
        .owner = calendar,
        .chestName = calendar->RewardChestNames().at(claimIndex),
        .send = [=](HttpCallback reply) { ((*Backend::Instance()).*call)(claimIndex, std::move(reply)); },
        .errorKey = "ERRORPOPUP_CONTENT_DAILY_REWARD",
        .onEnd = [=](bool succeeded) { calendar->OnClaimEnded(succeeded); }};
    if (claim.Start())
        PopupManager::Instance()->ClosePopup();
}

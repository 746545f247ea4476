#include "progression/pass/ZestPassMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "engine/animation/Ease.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/pass/QuestDisplayController.h"
#include "progression/pass/TokenAnimationTarget.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassReward.h"
#include "progression/pass/ZestPassRewardHelper.h"
#include "progression/pass/ZestPassSkipPopupController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <utility>

void ZestPassTabGroup::Describe(Description<ZestPassTabGroup>& d) {
    d.Base<TabGroup>();
    d.Field("machines", &ZestPassTabGroup::machines, Mark::Required);
}

void ZestPassTabGroup::OnEnable() {
    TabGroup::OnEnable();
    SelectTab(std::to_underlying(ZestPassManager::Instance()->HasClaimableRewards() ? Tab::Rewards : Tab::Challenges));
}

void ZestPassTabGroup::SelectTab(int index) {
    TabGroup::SelectTab(index);
    if (index == std::to_underlying(Tab::Challenges))
        machines->Open();
    else
        machines->Close();
}

void ZestPassTabGroup::GoToNewRewards() {
    constexpr float secondsOfFlight = 2, secondsOfPacking = 1;
    machines->LookAtMachineA();
    Start([this]() -> Routine {
        co_await Seconds(secondsOfFlight);
        if (!ZestPassManager::Instance()->HasClaimableRewards() || ZestPassManager::HasClaimableChallenges())
            co_return;
        machines->LookAtMachineB();
        co_await Seconds(secondsOfPacking);
        SelectTab(std::to_underlying(Tab::Rewards));
    });
}

void ZestPassMenuController::Describe(Description<ZestPassMenuController>& d) {
    using Self = ZestPassMenuController;
    d.Field("tiers", &Self::tiers);
    d.Field("bonusChest", &Self::bonusChest, Mark::Required);
    d.Field("scrollRect", &Self::scrollRect, Mark::Required);
    d.Field("scrollLeftButton", &Self::scrollLeftButton, Mark::Required);
    d.Field("scrollRightButton", &Self::scrollRightButton, Mark::Required);
    d.Field("progress", &Self::progress, Mark::Required);
    d.Field("seasonText", &Self::seasonText, Mark::Required);
    d.Field("timeLeftText", &Self::timeLeftText, Mark::Required);
    d.Field("newChallengesText", &Self::newChallengesText, Mark::Required);
    d.Field("promoImage", &Self::promoImage, Mark::Required);
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("activateButton", &Self::activateButton, Mark::Required);
    d.Field("activeSign", &Self::activeSign, Mark::Required);
    d.Field("skipButton", &Self::skipButton, Mark::Required);
    d.Field("rewardsBadge", &Self::rewardsBadge, Mark::Required);
    d.Field("challengesBadge", &Self::challengesBadge, Mark::Required);
    d.Method("PurchaseSkip", &Self::PurchaseSkip);
    d.Method("OpenPurchasePopup", &Self::OpenPurchasePopup);
    d.Method("OnAlignLeftButton", &Self::OnAlignLeftButton);
    d.Method("OnAlignRightButton", &Self::OnAlignRightButton);
}

void ZestPassMenuController::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &ZestPassMenuController::Refresh);
    ZestPassManager::RewardStatusRefreshed.Add(this, &ZestPassMenuController::Refresh);
    ZestPassSkipPopupController::OnPurchaseFinished.Add(this, &ZestPassMenuController::OnSkipPurchaseFinished);
    if (!ZestPassManager::Instance()->CurrentZestPass())
        return;
    ShowSeason();
    Refresh();
    Ui::LayoutNow();
    // Who claims one reward after another finds the track as it was left.
    if (MenuStateController::Instance()->previousMenuState != "CHEST_OPEN")
        scrollRect->SetPosition({PositionOf(ZestPassManager::Instance()->GetCurrentZestPassTier()), 0});
    Start(KeepTimeFresh());
}

void ZestPassMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &ZestPassMenuController::Refresh);
    ZestPassManager::RewardStatusRefreshed.Remove(this, &ZestPassMenuController::Refresh);
    ZestPassSkipPopupController::OnPurchaseFinished.Remove(this, &ZestPassMenuController::OnSkipPurchaseFinished);
}

void ZestPassMenuController::ShowSeason() {
    const ZestPassManager& manager = *ZestPassManager::Instance();
    const SharedZestPassSeason& pass = *manager.CurrentZestPass();
    seasonText->SetText(Texts::Of(pass.Name));
    if (const Ref<Sprite> picture = manager.GetCurrentPromoSprite())
        promoImage->SetSprite(picture);
    if (const Ref<Sprite> picture = ZestPassManager::GetBackgroundSprite(pass.BackgroundSprite))
        backgroundImage->SetSprite(picture);
}

void ZestPassMenuController::Refresh() {
    ZestPassManager& manager = *ZestPassManager::Instance();
    const SharedZestPassSeason* pass = manager.CurrentZestPass();
    // The season may have ended meanwhile.
    if (!pass)
        return MenuStateController::OpenMenu(Menus::home);
    const int tokens = manager.GetTokenAmount();
    progress->UpdateTokens(tokens);
    ShowTiers();
    bonusChest->Refresh();
    activateButton->SetActive(!ZestPassManager::IsZestPassActive());
    activeSign->SetActive(ZestPassManager::IsZestPassActive());
    skipButton->SetActive(tokens < pass->Rewards.back().TokensRequired);
    rewardsBadge->SetActive(manager.HasClaimableRewards());
    challengesBadge->SetActive(ZestPassManager::HasClaimableChallenges());
}

void ZestPassMenuController::ShowTiers() {
    ZestPassManager& manager = *ZestPassManager::Instance();
    const std::vector<SharedZestPassReward>& rewards = manager.CurrentZestPass()->Rewards;
    const int tokens = manager.GetTokenAmount();
    const ZestPassManager::Stretch stretch = manager.GetStretch(tokens);
    const float reached = static_cast<float>(stretch.tier) + stretch.ShareOf(tokens);
    tiers.Clear();
    for (int tier = 0; tier < std::ssize(rewards); ++tier) {
        ZestPassRewardHelper& row = *tiers.Add<ZestPassRewardHelper>();
        const int before = tier > 0 ? rewards[tier - 1].TokensRequired : 0;
        row.Initialize(tier, rewards[tier].TokensRequired - before, rewards[tier], tokens);
        // The tier's badge is in the middle of its piece of the road.
        row.SetFill(Clamp01(reached - static_cast<float>(tier) + 0.5f));
    }
}

Routine ZestPassMenuController::KeepTimeFresh() {
    constexpr float secondsBetweenUpdates = 60;
    const SeasonManager& seasons = *SeasonManager::Instance();
    while (true) {
        timeLeftText->SetText(seasons.GetLocalizedTimeLeft({}, true));
        const int days = static_cast<int>(seasons.TimeUntilNextZestPassQuests().TotalDays());
        newChallengesText->SetText(Texts::Format(Texts::Of("QUESTS_NEW_CHALLENGES_IN"),
                                                 days > 0 ? std::to_string(days) + Texts::Of("UI_TIME_DAYS") : "<1"));
        co_await Seconds(secondsBetweenUpdates);
    }
}

void ZestPassMenuController::OnLateFrame() {
    const float left = -scrollRect->content->AnchoredPosition().x;
    const float right = left + scrollRect->viewport->Size().x;
    firstLeftUnclaimedReward = firstRightUnclaimedReward = -1;
    for (int tier = 0; tier < std::ssize(tiers.Rows()); ++tier) {
        const RectTransform& rect = *tiers.Rows()[tier]->Get<RectTransform>();
        ZestPassRewardHelper& row = *rect.Get<ZestPassRewardHelper>();
        const bool isLeft = rect.OffsetMax().x<left, isRight = rect.OffsetMin().x> right;
        row.SetInSight(!isLeft && !isRight);
        if (isLeft && row.CanClaim())
            firstLeftUnclaimedReward = tier;
        else if (isRight && firstRightUnclaimedReward < 0 && row.CanClaim())
            firstRightUnclaimedReward = tier;
    }
    scrollLeftButton->SetActive(firstLeftUnclaimedReward >= 0);
    scrollRightButton->SetActive(firstRightUnclaimedReward >= 0);
}

float ZestPassMenuController::PositionOf(int tier) const {
    const float halfView = scrollRect->viewport->Size().x / 2;
    const RectTransform& row = *tiers.Rows()[std::max(tier, 0)]->Get<RectTransform>();
    return InverseLerp(halfView, scrollRect->content->Size().x - halfView, (row.OffsetMin().x + row.OffsetMax().x) / 2);
}

void ZestPassMenuController::AlignTo(int tier) {
    if (tier >= 0 && !aligning.Running())
        aligning = Start(ScrollTo(PositionOf(tier)));
}

Routine ZestPassMenuController::ScrollTo(float position) {
    const float from = scrollRect->Position().x;
    for (float time = 0; time < 1;) {
        co_await NextFrame();
        time = std::min(time + Time::Delta(), 1.f);
        scrollRect->SetPosition({Lerp(from, position, Eased(Ease::InOutSine, time)), 0});
    }
}

void ZestPassMenuController::PurchaseSkip() {
    PopupManager::Instance()->OpenPopup(ZestPassSkipPopupController::popupName);
}

void ZestPassMenuController::OnSkipPurchaseFinished(bool success) {
    if (success)
        AlignTo(ZestPassManager::Instance()->GetCurrentZestPassTier());
}

void ZestPassMenuController::OpenPurchasePopup() {
    ZestPassManager::ShowZestPassPopup();
}

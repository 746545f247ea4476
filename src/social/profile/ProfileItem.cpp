#include "social/profile/ProfileItem.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/widgets/FlyIn.h"
#include "engine/animation/Animator.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/ProfileAreaReward.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

bool IsInFirstCup() {
    return !FtueCupController::Instance()->IsFtueCupFinished();
}

/// By the count that shows, so that it is the landing trophies that bring the reward.
bool IsAnyLeagueRewardAvailable(int rating) {
    return std::ranges::any_of(Shared::sharedData().LeagueRewards, [&](const SharedLeagueReward& reward) {
        return reward.TrophyCount <= rating && LeagueManager::IsUnclaimed(reward);
    });
}

/// Null if the road has no step above `from` and up to `to`.
const SharedLeagueReward* FirstRewardBetween(int from, int to) {
    const SharedLeagueReward* first = nullptr;
    for (const SharedLeagueReward& reward : Shared::sharedData().LeagueRewards)
        if (reward.TrophyCount > from && reward.TrophyCount <= to &&
            (!first || reward.TrophyCount < first->TrophyCount))
            first = &reward;
    return first;
}

} // namespace

void ProfileItem::Describe(Description<ProfileItem>& d) {
    d.Field("Username", &ProfileItem::Username, Mark::Required);
    d.Field("Rank", &ProfileItem::Rank, Mark::Required);
    d.Field("leagueName", &ProfileItem::leagueName, Mark::Required);
    d.Field("rankNumberField", &ProfileItem::rankNumberField, Mark::Required);
    d.Field("rankIcon", &ProfileItem::rankIcon, Mark::Required);
    d.Field("rankProgress", &ProfileItem::rankProgress, Mark::Required);
    d.Field("rankProgressBest", &ProfileItem::rankProgressBest, Mark::Required);
    d.Field("trophyIcon", &ProfileItem::trophyIcon, Mark::Required);
    d.Field("ftueElements", &ProfileItem::ftueElements);
    d.Field("rewardMarker", &ProfileItem::rewardMarker, Mark::Required);
    d.Field("rewardIndicator", &ProfileItem::rewardIndicator, Mark::Required);
    d.Field("coinSprite", &ProfileItem::coinSprite);
    d.Field("gemSprite", &ProfileItem::gemSprite);
}

void ProfileItem::OnEnable() {
    popupListener = PopupManager::OnPopupClosed.Add(this, [this](const PopupManager::Popups&) { RefreshFields(); });
    User::OnUserChanged.Add(this, &ProfileItem::RefreshFields);
    Texts::changed.Add(this, &ProfileItem::RefreshFields);
}

void ProfileItem::OnDisable() {
    PopupManager::OnPopupClosed.Remove(popupListener);
    User::OnUserChanged.Remove(this, &ProfileItem::RefreshFields);
    Texts::changed.Remove(this, &ProfileItem::RefreshFields);
    // The delay has ended with the screen. The gain is still owed, and the next showing begins it anew.
    animating = false;
}

bool ProfileItem::ShouldAnimate() {
    const int rating = User::Me()->SkillRating;
    if (!oldSkillRating)
        oldSkillRating = rating;
    return *oldSkillRating < rating;
}

bool ProfileItem::AreTrophiesFlying() {
    const Ref<ProfileItem> shown = Scenes::FindFirst<ProfileItem>();
    return ShouldAnimate() || (shown && shown->animating);
}

bool ProfileItem::Refresh() {
    const bool isGain = ShouldAnimate();
    if (!isGain) {
        RefreshFields();
    } else if (!std::exchange(animating, true)) {
        SetSkillRating(*oldSkillRating);
        Start(TrophyDelay());
    }
    return isGain;
}

void ProfileItem::RefreshFields() {
    if (!animating)
        SetSkillRating(User::Me()->SkillRating);
}

Routine ProfileItem::TrophyDelay() {
    constexpr float delay = 0.8f;
    co_await Seconds(delay);
    const int rating = User::Me()->SkillRating;
    MultiplayerMenuController::Instance()->PlayTrophyGainAnimation(*std::exchange(oldSkillRating, rating), rating);
}

void ProfileItem::SetSkillRating(int rating) {
    const Stretch stretch = StretchOf(rating);
    const int bestRank = User::Me()->UserData["PlayerStats"].Get("HighestTrophies", 0);
    Username->SetText(User::Me()->Username);
    Rank->SetText(std::to_string(rating));
    rankProgress->SetFill(InverseLerp(stretch.start, stretch.end, rating));
    rankProgressBest->SetFill(InverseLerp(stretch.start, stretch.end, bestRank));

    const bool isRewardWaiting = IsAnyLeagueRewardAvailable(rating);
    ShowLeague(rating, isRewardWaiting);
    const int reached = std::max({bestRank, rating, stretch.start});
    ShowRewardMarker(isRewardWaiting ? nullptr : FirstRewardBetween(reached, stretch.end + 1), stretch);
    onRatingShown.Raise(rating);
}

ProfileItem::Stretch ProfileItem::StretchOf(int rating) {
    constexpr int endDuringFirstCup = 100;
    LeagueManager& leagues = *LeagueManager::Instance();
    const League& league = leagues.GetLeague(rating);
    const bool isLast = leagues.IsLastLeague(leagues.GetLeagueIndex(rating));
    return {league.startRank, IsInFirstCup() && !isLast ? endDuringFirstCup : league.endRank};
}

void ProfileItem::ShowLeague(int rating, bool isRewardWaiting) {
    LeagueManager& leagues = *LeagueManager::Instance();
    const bool isInFirstCup = IsInFirstCup();
    leagueName->SetText(isInFirstCup ? Texts::Of("HUB_FIRST_CUP") : leagues.GetLeagueName(rating));
    rankNumberField->SetText(leagues.GetLeagueIconRank(rating));
    rankIcon->SetSprite(leagues.GetLeagueIcon(rating));

    rankIcon->object->SetActive(!isInFirstCup && !isRewardWaiting);
    rewardIndicator->SetActive(isRewardWaiting);
    for (const Ref<SceneObject>& element : ftueElements)
        element->SetActive(isInFirstCup);
}

void ProfileItem::ShowRewardMarker(const SharedLeagueReward* reward, Stretch stretch) {
    rewardMarker->object->SetActive(reward != nullptr);
    if (!reward)
        return;
    rewardMarker->Show(reward->TrophyCount, MarkerSprite(*reward));
    const Vec2 onBar{InverseLerp(stretch.start, stretch.end, reward->TrophyCount), 0.5f};
    rewardMarker->Get<RectTransform>()->SetAnchors(onBar, onBar);
}

Ref<Sprite> ProfileItem::MarkerSprite(const SharedLeagueReward& reward) const {
    const SharedChestType* chest = reward.ItemID.empty() ? nullptr : Shared::GetChestDef(reward.ItemID);
    if (chest && !chest->Drops.empty() && !chest->Drops.front().empty()) {
        const SharedChestDrop& drop = chest->Drops.front().front();
        if (EqualsIgnoringCase(drop.type, "currency") && EqualsIgnoringCase(drop.typeInfo, "coins"))
            return coinSprite;
        if (EqualsIgnoringCase(drop.type, "currency") && EqualsIgnoringCase(drop.typeInfo, "diamonds"))
            return gemSprite;
    }
    return LeagueManager::Instance()->GetLeagueRewardSprite(reward.Sprite);
}

void ProfileItem::PlayMarkerAnimation() {
    if (rewardMarker->object->ActiveInHierarchy())
        rewardMarker->Get<Animator>()->Play("LeagueProgressReward", 0, 0.0f);
}

void ProfileItem::ScaleIcon() {
    if (IsActiveAndEnabled())
        Pulse(trophyIcon->object);
}

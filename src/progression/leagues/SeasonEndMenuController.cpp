#include "progression/leagues/SeasonEndMenuController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/widgets/TransferSequence.h"
#include "economy/chests/ChestManager.h"
#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "presentation/effects/ParticleSystemUI.h"
#include "presentation/sound/SoundManager.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/SeasonManager.h"

namespace {

void ShowLeague(int trophies, const Ref<Text>& count, const Ref<Image>& icon, const Ref<Text>& number) {
    LeagueManager& leagues = *LeagueManager::Instance();
    count->SetText(std::to_string(trophies));
    icon->SetSprite(leagues.GetLeagueIcon(trophies));
    number->SetText(leagues.GetLeagueNumber(trophies));
}

int MostKeptTrophies() {
    return Shared::sharedData().Rank.SeasonResetRank;
}

} // namespace

void SeasonEndMenuController::Describe(Description<SeasonEndMenuController>& d) {
    using Self = SeasonEndMenuController;
    d.Field("animator", &Self::animator, Mark::Required);
    d.Field("trophyTemplate", &Self::trophyTemplate, Mark::Required);
    d.Field("rankSequenceStart", &Self::rankSequenceStart, Mark::Required);
    d.Field("rankSequenceTarget", &Self::rankSequenceTarget, Mark::Required);
    d.Field("oldSeasonRankCanvasGroup", &Self::oldSeasonRankCanvasGroup, Mark::Required);
    d.Field("chestCanvasGroup", &Self::chestCanvasGroup, Mark::Required);
    d.Field("claimButtonCanvasGroup", &Self::claimButtonCanvasGroup, Mark::Required);
    d.Field("seasonText", &Self::seasonText, Mark::Required);
    d.Field("oldRankText", &Self::oldRankText, Mark::Required);
    d.Field("oldLeagueNumberText", &Self::oldLeagueNumberText, Mark::Required);
    d.Field("oldRankImage", &Self::oldRankImage, Mark::Required);
    d.Field("newRankText", &Self::newRankText, Mark::Required);
    d.Field("newLeagueNumberText", &Self::newLeagueNumberText, Mark::Required);
    d.Field("newRankImage", &Self::newRankImage, Mark::Required);
    d.Field("rewardChestImage", &Self::rewardChestImage, Mark::Required);
    d.Field("rewardTierText", &Self::rewardTierText, Mark::Required);
    d.Field("explosionParticles", &Self::explosionParticles, Mark::Required);
    d.Field("tapToContinue", &Self::tapToContinue, Mark::Required);
    d.Field("explosionFadeSpeed", &Self::explosionFadeSpeed);
    d.Field("waitTimeBeforeExplosion", &Self::waitTimeBeforeExplosion);
    d.Method("OnTap", &Self::OnTap);
    d.Method("OnClaimPressed", &Self::OnClaimPressed);
}

void SeasonEndMenuController::OnEnable() {
    oldSeasonRankCanvasGroup->alpha = 1;
    chestCanvasGroup->alpha = 0;
    claimButtonCanvasGroup->alpha = 0;
    claimButtonCanvasGroup->SetInteractable(false);
    ShowLeagues();
    Start(PlayAnimation());
}

void SeasonEndMenuController::ShowLeagues() {
    const SeasonManager& seasons = *SeasonManager::Instance();
    const int before = seasons.LastResetTrophies();
    ShowLeague(before, oldRankText, oldRankImage, oldLeagueNumberText);
    ShowLeague(std::min(User::Me()->SkillRating, MostKeptTrophies()), newRankText, newRankImage, newLeagueNumberText);
    seasonText->SetText(Texts::Format(Texts::Of("SEASON_END_OF"), seasons.LastResetSeason() - 1));
    rewardTierText->SetText(
        Texts::Format(Texts::Of("SEASON_END_DESC_REWARDS"), LeagueManager::Instance()->GetLeagueName(before)));
    if (const std::string& chest = User::Me()->PendingSeasonChest; !chest.empty())
        rewardChestImage->SetSprite(ChestManager::Instance()->GetChestSprite(chest));
}

Routine SeasonEndMenuController::PlayAnimation() {
    isTapped = false;
    tapToContinue->SetActive(true);
    while (!isTapped)
        co_await NextFrame();
    tapToContinue->SetActive(false);

    if (!SeasonManager::Instance()->HasLostTrophies()) {
        animator->SetTrigger("SpreadSeasonChest");
        co_await WaitForAnimationEnd();
    } else {
        animator->SetTrigger("SpreadNewRank");
        co_await WaitForAnimationEnd();
        co_await FlyTrophies();
        co_await CountTrophies();
        animator->SetTrigger("BumpNewRank");
        co_await WaitForAnimationEnd();
        co_await Seconds(waitTimeBeforeExplosion);
        co_await TurnIntoChest();
    }
    claimButtonCanvasGroup->SetInteractable(true);
    animator->SetTrigger("FadeInClaimButton");
}

Routine SeasonEndMenuController::WaitForAnimationEnd() {
    constexpr float nearlyOver = 0.99f;
    co_await EndOfFrame();
    do
        co_await NextFrame();
    while (animator->Current().time < nearlyOver);
}

Routine SeasonEndMenuController::FlyTrophies() {
    constexpr float flight = 1;
    co_await TransferSequence::Play(
        {.Start = rankSequenceStart, .Target = rankSequenceTarget, .Prefab = trophyTemplate}, flight);
}

/// More may have been won since the season ended.
Routine SeasonEndMenuController::CountTrophies() {
    constexpr float duration = 1;
    const int trophies = User::Me()->SkillRating;
    for (float time = 0; time < duration; time += Time::Delta()) {
        newRankText->SetText(std::to_string(static_cast<int>(Lerp(MostKeptTrophies(), trophies, time / duration))));
        co_await NextFrame();
    }
    newRankText->SetText(std::to_string(trophies));
}

Routine SeasonEndMenuController::TurnIntoChest() {
    constexpr int sparks = 40;
    explosionParticles->Emit(sparks);
    SoundManager::PlaySound2D("CHEST_RARE_ITEM");
    for (float time = 0; time < 1; time += Time::Delta() / explosionFadeSpeed) {
        oldSeasonRankCanvasGroup->alpha = 1 - time;
        chestCanvasGroup->alpha = time;
        co_await NextFrame();
    }
    oldSeasonRankCanvasGroup->alpha = 0;
    chestCanvasGroup->alpha = 1;
}

void SeasonEndMenuController::OnClaimPressed() {
    SeasonManager::Instance()->ClaimSeasonChest();
}
